#pragma once

#include "platform/core/Task.h"

namespace client {

/// Lets the player choose a picture of his own, cuts a square of it and shows it to everybody. False when he changed
/// his mind, or when it did not work, which he has been told.
platform::Errand<bool> PickAndUploadImage();

/// In place of a phone's pictures: the player drops one onto the window.
void ShowPictureSheets();
void DropPicture(std::string path);

} // namespace client
