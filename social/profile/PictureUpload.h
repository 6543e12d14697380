#pragma once

#include "platform/core/Task.h"

namespace client {

/// Lets the player choose a picture, crops it to a square and uploads it. Returns whether the picture was uploaded.
/// Shows an error if that fails, but not if the player cancels.
platform::DetachedTask<bool> PickAndUploadImage();

/// Replaces the phone's picture chooser on a desktop: the player drops a picture file onto the window.
void SimulatePictureChooser();
void DropPicture(std::string path);

} // namespace client
