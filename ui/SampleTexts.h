#pragma once

#include "app/ServiceLocator.h"
#include "ui/localization/ILocalizationManager.h"

namespace client {

/// Returns the text for a sample (see Sample.h): `russian` if the game is in Russian, otherwise `english`.
inline std::string InPlayerLanguage(std::string_view english, std::string_view russian) {
    const auto& localization = ServiceLocator::LocalizationManager;
    const auto* texts = localization ? localization->GetActiveLocSet() : nullptr;
    return std::string(texts && texts->locale().starts_with("ru") ? russian : english);
}

} // namespace client
