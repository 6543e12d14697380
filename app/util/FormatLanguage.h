#pragma once

namespace client {

/// Sets the language for numbers, dates and times, such as "ru" or "en-US". The default is the device's.
void SetFormatLanguage(const std::string& code);

} // namespace client
