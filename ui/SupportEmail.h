#pragma once

#include "platform/core/Task.h"
#include "platform/devices/SystemServices.h"

#include <string>

/// Writes an e-mail to support that already contains the player's id, the device and the location of the log.
namespace client::SupportEmail {

/// Opens the player's e-mail app, and uploads the log.
platform::Task<bool> Prompt(std::string emailSubject = {});
platform::Task<platform::MailMessage> PrepareMailMessage(std::string emailSubject = {});

} // namespace client::SupportEmail
