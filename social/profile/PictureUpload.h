#pragma once

#include "platform/core/Task.h"

namespace client {

/// Lets the player choose a picture, crops it to a square, uploads it and makes it the profile picture. Returns whether
/// this succeeded. Shows an error if a step fails, but not if the player cancels.
platform::DetachedTask<bool> PickAndUploadImage();

/// Replaces the phone's picture chooser on a desktop: the player drops a picture file onto the window.
void SimulatePictureChooser();
void DropPicture(std::string path);

} // namespace client
