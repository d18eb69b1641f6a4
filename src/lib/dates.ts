/**
 * Writes dates in the device's local time; months count from 0 in Date, so 1 is added before
 * padding.
 */
const two = (number: number) => String(number).padStart(2, '0')

/** 2024-03-05 */
export const dateText = (date: Date) =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** 2024-03-05 9:7, as the expense applications write it. */
export const dateAndTime = (date: Date) => `${dateText(date)} ${date.getHours()}:${date.getMinutes()}`

export const today = () => dateText(new Date())
