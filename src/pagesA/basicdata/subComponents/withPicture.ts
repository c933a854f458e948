import type { Attachment } from '@/component/upload-file/attachment'
import type { Row } from '@/utils/records'

interface WithPicture extends Row {
  Attachment?: Attachment[]
}

/** Images and documents, not what was attached to others. */
export const ownFiles = { FileInput_Type: '6D1128B7-137D-43EF-8CB2-349D93F49D6A' }

/** The record of a file, or of its link, with the file itself as its only picture. */
export const withPicture = ({ Attachment, ...record }: Row): WithPicture => ({
  ...record,
  Attachment: (Attachment ?? [{ url: record.FileInput_Path }]) as Attachment[],
})

/** Nothing is saved without it. */
export const checkPicture = ({ Attachment }: WithPicture) => (Attachment?.length ? undefined : '请填写图纸')
