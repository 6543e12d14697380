#pragma once

#include <string>
#include <string_view>

namespace client {

/// Returns the name of a language in that language, such as "Deutsch", "Русский" or "Español". Returns an unknown code
/// unchanged.
std::string GetLocaleNameInNativeLanguage(std::string_view localeCode);
/// Like the function above, with the region if the code has one: "Español (Latinoamérica)".
std::string GetOneSkyLocaleNameInNativeLanguage(std::string_view localeCode);

} // namespace client
