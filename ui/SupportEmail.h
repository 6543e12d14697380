#pragma once

#include "platform/core/Task.h"
#include "platform/devices/SystemServices.h"

#include <string>

/// An e-mail to the support team, filled in with the player's id, the device and the location of the log.
namespace client::SupportEmail {

/// Opens the player's e-mail app with the prepared mail, and uploads the log. Always returns true.
platform::Task<bool> Prompt(std::string emailSubject = {});
platform::Task<platform::MailMessage> PrepareMailMessage(std::string emailSubject = {});

} // namespace client::SupportEmail
