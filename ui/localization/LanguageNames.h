#pragma once

#include <string>
#include <string_view>

namespace client {

/// A language by its own name, as a picker shows it: "Deutsch", "Русский", "Español". An unknown code stands for
/// itself.
std::string GetLocaleNameInNativeLanguage(std::string_view localeCode);
/// With its region, where the code names one: "Español (Latinoamérica)".
std::string GetOneSkyLocaleNameInNativeLanguage(std::string_view localeCode);

} // namespace client
