#pragma once

#include "platform/core/Task.h"

#include <string>

namespace client {

/// Sends the player's name and picture to the service. Returns 0 or an error code. If the service does not respond,
/// stores the change, sends it later and returns 0. `avatarUrl` is a URL, "profile_picture" for the uploaded picture,
/// or the name of an avatar such as "Avatar:Fox". If it is empty, the service keeps the picture.
platform::Task<int> SendScreenName(std::string name, std::string avatarUrl);
/// Sends a new picture and keeps the name. Returns 0 or an error code.
platform::Task<int> ChangePicture(std::string avatarUrl);
/// Changes the player's name and picture. An empty name keeps the current name. Shows a loading screen, and an error
/// message if the change fails. Returns whether it succeeded.
platform::Task<bool> ChangeScreenName(std::string name, std::string avatarUrl);
/// Returns the current picture in the form that SendScreenName expects.
std::string MyAvatarUrl();
/// Checks the length and the characters of a name, without asking the service. Returns 0 if it is valid, or else an
/// error code of the service.
int ValidateScreenName(const std::string& name);
/// Returns the text key, in the sheet "General", for an error code of ValidateScreenName or SendScreenName.
const char* GetNameErrorKey(int errorCode);

} // namespace client
