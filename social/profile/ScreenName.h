#pragma once

#include "platform/core/Task.h"

#include <string>

namespace client {

/// Sends a name and a picture to the service. The picture is the name of an avatar, such as "Avatar:Fox", or
/// "profile_picture" for the uploaded picture, or a URL. Returns 0 or an error code. Offline, a valid name is used at
/// once and sent later.
platform::Task<int> SendScreenName(std::string name, std::string avatarUrl);
/// Sends a new picture and keeps the name. Returns 0 or an error code.
platform::Task<int> ChangePicture(std::string avatarUrl);
/// Sends a name and a picture, and shows a loading screen meanwhile. An empty name keeps the current name. If this
/// fails, shows an error and returns false.
platform::Task<bool> ChangeScreenName(std::string name, std::string avatarUrl);
/// Returns the current picture in the form that SendScreenName expects.
std::string MyAvatarUrl();
/// Checks the length of a name, without asking the service. Returns 0 if it is valid, or else an error code of the
/// service.
int ValidateScreenName(const std::string& name);
/// Returns the text key, in the sheet "General", for an error code of ValidateScreenName or SendScreenName.
const char* GetNameErrorKey(int errorCode);

} // namespace client
