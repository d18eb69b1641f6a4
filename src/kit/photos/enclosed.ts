import { ref, shallowReactive } from 'vue'
import { awaited } from '../../lib/busy'
import { note } from '../../lib/note'
import { dropPhoto, fetchPhoto, sendPhoto, shrink, type SmallPhoto } from '../../lib/photos'
import { codeOf, rowsOf, textOf, type NoAnswer, type Row, type Tables } from '../../lib/server'
import { localFlags } from '../../lib/stores'
import { alert, confirmYes, toast, waiting } from '../../lib/tips'
import { identity } from '../../lib/user'
import type { PageWindow } from '../../lib/windows'
import { tellOutcome } from '../actions'

/** A photo of a bill, on a form or on the page that shows it. */
export interface Photo {
  /** How the bill names it. */
  row: Row
  image?: SmallPhoto
  /** It cannot be had from the server now. */
  missing?: boolean
  /** On this phone alone, on the server too, or not taken when it was last sent there. */
  is?: 'here' | 'stored' | 'refused'
}

/** A photo that goes with a bill being made or corrected. */
interface EnclosedPhoto extends Photo {
  /** It is being deleted. */
  leaving?: boolean
}

const MOST = 9

/** Said of a stored photo: whoever corrects a bill expects that nothing happens before it is saved. */
const GONE_AT_ONCE = '是否要删除这张图片？删除立即生效，不保存修改也不能恢复。'

const named = (AttachmentGuid: string, FileWithExtension: string, FileName: string): Row => ({
  FileData: '',
  FullFileName: '',
  FileWithExtension,
  FileSize: '',
  FileTypeCode: '',
  FileLevelCode: '',
  FileCaption: '',
  UpdateTime: new Date().toISOString(),
  AttachmentGuid,
  FileName,
})

/** A photo that the bill has already keeps its name; where the server tells none, it goes by its id. */
function asStored({ AttachmentGuid, FileName, FileWithExtension }: Row) {
  const id = codeOf(AttachmentGuid)
  const name = codeOf(FileName) || id + 'jpg'
  const [ending = 'jpg'] = /\.[^.]+$/.exec(name) ?? []
  return named(id, codeOf(FileWithExtension) || ending, name)
}

/** The photos of one bill. They are made small as they come, and stored after the bill that names them. */
export function enclosedPhotos(heading: string, window: PageWindow) {
  const photos = shallowReactive<EnclosedPhoto[]>([])
  /** How many a stored bill has besides, which are not changed here. */
  const others = ref(0)
  const { during, ended } = awaited()
  let count = 1
  let isCorrected = false

  function takeOut(photo: Photo) {
    const place = photos.indexOf(photo)
    if (place >= 0) photos.splice(place, 1)
  }

  /** In an id 9:12:03 looks like 9:01:23, so all photos of the phone are counted. */
  function nextNumber() {
    count = Math.max(count, localFlags.getItem<number>('photos') ?? 0) + 1
    note(localFlags, 'photos', count)
    return count
  }

  /** No two photos are called the same: those of a browser may all come as image.jpg. */
  function nameOf(file: string) {
    const now = new Date()
    const day = [now.getFullYear(), now.getMonth(), now.getDate()]
    const time = [now.getHours(), now.getMinutes(), now.getSeconds()]
    const id = [identity().userName, nextNumber(), ...day, ...time].join('')
    const [, base = '', extension = '.jpg'] = /^(.*)(\.[^.]*)$/.exec(file) ?? []
    const isTaken = photos.some(({ row }) => row.FileName === file)
    const isPlain = base && !isTaken && !/[\u4e00-\u9fa5%]/.test(base)
    return named(id, extension, isPlain ? file : id + now.getTime() + extension)
  }

  async function add(files: readonly File[]) {
    if (files.length > MOST) void alert(`最多只能选择${MOST}张图片`)
    const added = files
      .slice(0, MOST)
      .map(file => ({ file, photo: shallowReactive<EnclosedPhoto>({ row: {}, is: 'here' }) }))
    photos.push(...added.map(({ photo }) => photo))
    const unreadable: string[] = []
    for (const { file, photo } of added)
      try {
        photo.image = await shrink(file, file.name)
        photo.row = nameOf(file.name)
      } catch {
        unreadable.push(file.name)
        takeOut(photo)
      }
    if (unreadable.length) void alert(`无法读取${unreadable.join('、')}，请改用拍照，或选择JPG格式的图片`)
  }

  /** A stored photo that does not come stays in the bill all the same. */
  async function fetch(photo: EnclosedPhoto) {
    photo.missing = false
    try {
      const image = await fetchPhoto(photo.row)
      if (image) photo.image = await shrink(image, textOf(photo.row.FileName))
    } catch {
      // It can be asked for again.
    }
    photo.missing = !photo.image
  }

  /** One after another, while anybody may still look at them. */
  async function fetchAll(stored: readonly EnclosedPhoto[]) {
    for (const photo of stored) if (window.isThere()) await fetch(photo)
  }

  /** Whatever becomes of the bill, a stored photo is gone at once. */
  async function drop(photo: EnclosedPhoto) {
    photo.leaving = true
    const is = await tellOutcome(dropPhoto(photo.row), '删除成功')
    photo.leaving = false
    if (is === 'done') window.tell(true)
    // The server may refuse to delete what it never got, or has deleted without an answer.
    if (is === 'unsure') photo.missing = true
    const isLost = photo.missing || photo.is === 'refused'
    if (is === 'done' || (is === 'refused' && isLost)) takeOut(photo)
  }

  return {
    heading,
    photos,
    others,
    /** Phones hand photos over a while after their user has come back. */
    add: (chosen: Promise<File[]>) => void during(chosen.then(add)),
    fetch,

    async deleteimg(photo: EnclosedPhoto) {
      if (photo.is === 'here') {
        toast('删除成功')
        takeOut(photo)
      } else if (!photo.leaving && (await confirmYes(GONE_AT_ONCE))) during(drop(photo))
    },

    take({ ImageNoMarkingTable, ImageMarkingTable }: Tables) {
      others.value = rowsOf(ImageMarkingTable).length
      if (ImageNoMarkingTable === undefined) return false
      isCorrected = true
      const stored = rowsOf(ImageNoMarkingTable).map(row =>
        shallowReactive<EnclosedPhoto>({ row: asStored(row), is: 'stored' }),
      )
      photos.push(...stored)
      void fetchAll(stored)
      return true
    },
    unsaved: () => photos.some(({ is }) => is !== 'stored'),
    async ready() {
      const done = waiting(window, '正在处理图片...')
      await ended()
      done()
    },
    tables: () => ({ ImageDocumentTable: photos.map(({ row }) => row) }),
    ids: (document?: Tables) =>
      (document ? rowsOf(document.ImageNoMarkingTable) : photos.map(({ row }) => row)).map(row =>
        codeOf(row.AttachmentGuid),
      ),

    async store(all: boolean, safe?: () => unknown) {
      const isThere = ({ is }: Photo) => Number(is === 'stored')
      // The app may be closed meanwhile: what the server has already goes last.
      const left = photos
        .filter(({ image, is }) => image && (all || is === 'refused'))
        .sort((one, other) => isThere(one) - isThere(other))
      const reasons = new Set<string>()
      let count = 0
      /** Why a photo got no answer: each of the others could take as long to get none. */
      let lost = ''
      const done = waiting(window, '正在上传图片...')
      // Side by side they would all be half there when a poor line breaks.
      for (const photo of left) {
        const reason =
          lost ||
          (await sendPhoto(photo.row, photo.image!.photo).catch(({ message }: NoAnswer) => (lost = message)))
        photo.is = reason ? 'refused' : 'stored'
        if (reason) reasons.add(reason)
        else done.says(`正在上传图片 ${++count}/${left.length}`)
        if (photos.every(isThere)) await safe?.()
      }
      done()
      // The page that shows the bill has asked for it before they came.
      if (count && isCorrected) window.tell(true)
      if (reasons.size) return ['图片上传失败！', ...reasons].join('\n')
    },
  }
}

export type EnclosedPhotos = ReturnType<typeof enclosedPhotos>
