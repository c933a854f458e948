/** A stored file as its document lists it; other fields travel along. */
export interface Attachment {
  F_Id?: string
  uid?: string
  /** Path on the server, with backslashes. */
  FileInput_Path?: string
  FileInput_Name?: string
  url?: string
  path?: string
}
