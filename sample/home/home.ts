import { containerUtilities, logOut } from '#container'

/** The page on which the application starts. It lists the features, and each feature leads back to it. */
export class Home {
  /** The feature that the user has chosen. */
  featureId = ''

  get features() {
    return containerUtilities.getFeatures()
  }

  open(): void {
    containerUtilities.gotoFeature(this.featureId)
  }

  goHome(): void {
    containerUtilities.gotoSpringboard()
  }

  logOut(): void {
    logOut()
  }
}
