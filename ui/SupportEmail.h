#pragma once

#include "platform/core/Task.h"
#include "platform/devices/SystemSheets.h"

#include <string>

/// A mail to the support that already says who writes, from which device, and where his log is.
namespace client::SupportEmail {

/// Opens the player's mail program. Without a subject it names the version and what kind of player writes.
platform::Task<bool> Prompt(std::string emailSubject = {});
platform::Task<platform::MailMessage> PrepareMailMessage(std::string emailSubject = {});

} // namespace client::SupportEmail
