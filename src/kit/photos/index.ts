import { h, type FunctionalComponent } from 'vue'
import type { Row } from '../../lib/server'
import type { PageWindow } from '../../lib/windows'
import type { Enclosed } from '../definitions/form'
import { enclosedPhotos } from './enclosed'
import PhotoField from './PhotoField.vue'
import PhotosView from './PhotosView.vue'

/** Photos on a form, which go with the bill under this heading. */
export const photos =
  (heading: string) =>
  (window: PageWindow): Enclosed => ({
    view: PhotoField,
    again: '重新上传',
    ...enclosedPhotos(heading, window),
  })

/** The photos of a bill, as the server keeps them for itself. */
export { PhotosView }
/** Photos that the server gives to whoever knows their address. */
export const OpenPhotosView: FunctionalComponent<{ rows: Row[] }> = ({ rows }) =>
  h(PhotosView, { rows, byAddress: true })
