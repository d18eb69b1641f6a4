import { phone, type SmallPhoto } from '../platform'
import { ask, change, download, reasonOf, succeeded, textOf, type Answer, type Row } from './server'
import { inOwnLogin } from './user'

export type { SmallPhoto }
export const takePhoto = () => phone.photos.take()
export const choosePhotos = () => phone.photos.choose()
/** Makes a photo small enough to be sent; `name` tells its format. */
export const shrink = (photo: Blob, name: string) => inOwnLogin(phone.photos.shrink(photo, name))

/** Photos that belong to bills. The server keeps them apart, each by an id of its own, and sends them as texts. */

const call = (action: string, about: object, does = change) =>
  does('/admin/BX_ReimburseApply_' + action, { datas: JSON.stringify(about) })

/** The row of a bill that names the photo holds its id. */
export async function fetchPhoto({ AttachmentGuid }: Row): Promise<Blob | undefined> {
  const answer = await call('Getphoto2', { FileCode: AttachmentGuid }, ask)
  const text = textOf(answer.data?.AttachmentReturnTable?.[0]?.FileData)
  return succeeded(answer) && text ? phone.photos.fromText(text) : undefined
}

/** Why the server has not taken a photo; nothing where it has, which it says with a number. */
export async function sendPhoto({ AttachmentGuid, FileName }: Row, photo: Blob): Promise<string> {
  const FileData = await inOwnLogin(phone.photos.toText(photo))
  const about = { FileData, FileCode: AttachmentGuid, FileTypeCode: 'Image', FileName }
  const answer = await call('UpPhoto2', about)
  return answer.code === 200 ? '' : reasonOf(answer)
}

export const dropPhoto = ({ AttachmentGuid }: Row): Promise<Answer> =>
  call('Deletephoto2', { FileCode: AttachmentGuid })

/** A photo of a bill, to be looked at. Some can be had from the server by their address. */
export async function shownPhoto(row: Row, byAddress?: boolean): Promise<SmallPhoto | undefined> {
  const photo = byAddress ? await download('/' + textOf(row.FilePath)) : await fetchPhoto(row)
  return photo && phone.photos.open(photo)
}
