/** In place of the notification sounds. */
export const playSound = () => {};
