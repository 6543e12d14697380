#pragma once

#include "app/ServiceLocator.h"
#include "ui/localization/ILocalizationManager.h"

namespace client {

/// For samples: a text from outside the game, such as a message of the day, in the player's language.
inline std::string InPlayerLanguage(std::string_view english, std::string_view russian) {
    const auto& localization = ServiceLocator::LocalizationManager;
    const auto* texts = localization ? localization->GetActiveLocSet() : nullptr;
    return std::string(texts && texts->locale().starts_with("ru") ? russian : english);
}

} // namespace client
