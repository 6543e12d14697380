#pragma once

namespace client {

/// Numbers, dates and times follow the language of the game from now on, such as "ru" or "en-US"; before that the
/// device's.
void SpeakLanguage(const std::string& code);

} // namespace client
