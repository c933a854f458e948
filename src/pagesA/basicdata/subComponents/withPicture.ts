import type { Attachment } from '@/component/upload-file/attachment'
import type { Row } from '@/utils/records'

interface WithPicture extends Row {
  Attachment?: Attachment[]
}

/** The record of a file, or of its link, with the file itself as its only picture. */
export const withPicture = ({ Attachment, ...record }: Row): WithPicture => ({
  ...record,
  Attachment: (Attachment ?? [{ url: record.FileInput_Path }]) as Attachment[],
})

/** Nothing is saved without it. */
export const checkPicture = ({ Attachment }: WithPicture) => (Attachment?.length ? undefined : '请填写图纸')
