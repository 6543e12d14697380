#pragma once

#include "platform/core/Task.h"
#include "platform/devices/SystemServices.h"

#include <string>

/// An e-mail to support that already names the player, the device and the location of the log.
namespace client::SupportEmail {

/// Opens the player's e-mail app. The default subject holds the version and a code for the kind of player.
platform::Task<bool> Prompt(std::string emailSubject = {});
platform::Task<platform::MailMessage> PrepareMailMessage(std::string emailSubject = {});

} // namespace client::SupportEmail
