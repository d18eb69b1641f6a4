import type { Camera } from './phone'

export const scan: Camera['scan'] = () => Promise.reject(new Error('没有可用的摄像头'))
