#pragma once

#include "platform/core/Task.h"

namespace client {

/// Lets the player choose a picture, crop it to a square and upload it. Returns false if that was cancelled or has
/// failed, and shows an error if it has failed.
platform::DetachedTask<bool> PickAndUploadImage();

/// Replaces the picture chooser of a phone: the player drops a picture onto the window.
void SimulatePictureChooser();
void DropPicture(std::string path);

} // namespace client
