#pragma once

namespace client {

/// Sets the language of formatted numbers, dates and times. `code` is a locale code, such as "ru" or "en-US". The
/// default is the device's language.
void SetFormatLanguage(const std::string& code);

} // namespace client
