/** What the app expects of the phone it runs on. The browser gives it today; a native shell can stand in. */
export interface Phone {
  /** Texts that outlive the app. Writing fails with an error when the store is full. */
  readonly texts: TextStore
  /** Texts of this tab alone. They outlive a new beginning of the app, not the tab. */
  readonly ofTab: TextStore
  /** Texts that survive a phone that dies: each is on the disk as soon as its writing has ended. */
  readonly disk: DiskTexts
  readonly credentials: CredentialStore
  readonly device: Device
  readonly address: AddressBar
  readonly files: Files
  readonly packages: Packages
  readonly camera: Camera
  readonly photos: Photos
  /** Whether there is a network at all; a call may fail all the same. */
  online(): boolean
  /** Whether the app has come from the web server at this address. */
  comesFrom(address: string): boolean
  /** Lets other tabs know what goes on here, until it has ended or this one is closed. */
  atWork(name: string, work: Promise<unknown>): void
  /** Whether any tab is at it. */
  isAtWork(name: string): Promise<boolean>
  /** The app is closed, or begins anew: there is time for a few words. */
  onClose(listener: () => void): void
  /** Whether the app asks, in the phone's own words, before it is closed or begins anew. */
  holdOn(asks: boolean): void
  /** Tells that the user does something: taps, types or goes to a field. Gives what ends the telling. */
  onUse(listener: () => void): () => void
  /** Colours the phone's own status bar. */
  statusBar(background: string, text: 'dark' | 'light'): void
  /** Tells what the soft keyboard leaves of the screen, now and at every change. */
  onView(listener: (view: View) => void): void
}

/** The part of the app that can be seen, in pixels. */
export interface View {
  /** What lies out of sight: some phones keep the app as high as without a keyboard, and slide it up behind. */
  above: number
  below: number
  height: number
  keyboard: boolean
}

export interface TextStore {
  /** Whether they outlive the app, indeed: its user may not let it keep anything. */
  readonly lasting: boolean
  get(key: string): string | null
  set(key: string, text: string): void
  remove(key: string): void
  keys(): string[]
  /** Another tab has written, or may have done so while this one slept. */
  onChange(listener: () => void): void
}

export interface DiskTexts {
  /**
   * The texts whose keys begin like this, with their keys and in their order. Fails where only a silent disk may
   * have some.
   */
  find(beginning: string): Promise<(readonly [key: string, text: string])[]>
  /**
   * Puts what is made of a text in its place, or takes it out; nobody else writes meanwhile. Fails when there is no
   * room. It may be made twice.
   */
  change(key: string, make: (text?: string) => string | undefined): Promise<void>
  /**
   * Writes, or takes out, at once, for the app may be closed before the disk has answered. Nothing happens where another
   * tab has written meanwhile.
   */
  putNow(key: string, text?: string): void
}

/** The phone's keeper of secrets. A phone without one remembers nothing. */
export interface CredentialStore {
  password(user: string): Promise<string>
  remember(user: string, password: string): Promise<void>
  /** Gives no password any more unless the user asks for it. */
  lock(): Promise<void>
}

export interface Device {
  /** The same for as long as the app stays installed. */
  readonly id: string
  readonly model: string
  readonly system: 'Android' | 'iOS' | 'other'
  /** The version of the app's own resources. */
  resourceVersion(): Promise<string>
}

/**
 * The address of the page on top, and the way back through the pages below it. `depth` counts the pages
 * under the one shown; what lies before the first page has depth -1.
 */
export interface AddressBar {
  read(): string
  /** Undefined where the app has not been before. */
  depth(): number | undefined
  push(address: string, depth: number): void
  replace(address: string, depth: number): void
  travel(steps: number): void
  /** The user, or `travel`, has moved. Without a depth somebody typed the address. */
  onTravel(listener: (depth: number | undefined) => void): void
}

export interface Download {
  status: number
  file: Blob
}

export interface Files {
  /** Fails only when no answer came; an answer of any status is a download. */
  download(address: string, options?: DownloadOptions): Promise<Download>
  /**
   * Shows a file in the system's viewer as soon as it comes, if it does; fails with the viewer's reason. To be
   * called in the tap that asks for the file: some phones open nothing later.
   */
  open(file: Promise<Blob | undefined>, name: string): Promise<void>
  /**
   * Empties a folder of the app's private documents; a missing folder is an empty one. Fails with
   * "Request file system failed: " or "Read entries failed: " and the reason.
   */
  emptyFolder(name: string): Promise<void>
}

export interface DownloadOptions {
  /** Milliseconds without a sign of the server, and how often to try again, a second apart. */
  timeout?: number
  retries?: number
  progress?: (received: number, total: number) => void
}

/** A failure of the package installer, with the code it names. */
export class PackageError extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

export interface Packages {
  /** Keeps the app on the phone, so that it starts without network. What has not been loaded yet costs traffic. */
  keep(): void
  /** The first page stands. A new version that does not get so far gives way to the one before. */
  started(): void
  /** Whether another build has taken the place of the one that runs: what that has not loaded yet may be gone. */
  isReplaced(): Promise<boolean>
  /** Whether a version can be laid over the app. */
  takesResources(version: string): Promise<boolean>
  /** Hands a verified app package to the system's installer. */
  installApp(file: Blob): Promise<void>
  /**
   * Lays a verified resource package over the app's own, if it is newer and made for this installation. It runs
   * after a restart.
   */
  installResources(file: Blob, installation: string): Promise<void>
  restart(): void
  quit(): void
}

/** A photo that can be sent and shown. */
export interface SmallPhoto {
  photo: Blob
  /** To be shown among many. */
  thumb: Blob
}

export interface Photos {
  /** From the camera, or from the gallery; none when the user thinks better of it. */
  take(): Promise<File[]>
  choose(): Promise<File[]>
  /**
   * Makes a photo small enough to be sent, the right way up and in the format of its name, in the background.
   * Fails with what is no photo.
   */
  shrink(photo: Blob, name: string): Promise<SmallPhoto>
  /** Shows a photo as it is. */
  open(photo: Blob): Promise<SmallPhoto>
  /** As base64, in which photos travel; what comes may begin with the address of a picture. */
  toText(photo: Blob): Promise<string>
  fromText(text: string): Promise<Blob>
}

export interface Camera {
  /**
   * Shows the camera in `screen` and reads codes until the user has `left`. A code that stays in view is read
   * once. Fails, now or later through `onFault`, with a text for the user.
   */
  scan(
    screen: HTMLVideoElement,
    onCode: (text: string) => void,
    onFault: (fault: Error) => void,
    left: AbortSignal,
  ): Promise<Scanner>
}

export interface Scanner {
  /** Whether the camera has a light of its own. */
  readonly hasTorch: boolean
  torch(on: boolean): Promise<void>
  /** Takes no further code until `resume`. */
  pause(): void
  resume(): void
}
