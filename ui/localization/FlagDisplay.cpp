#include "ui/localization/FlagDisplay.h"

#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "platform/scene/Description.h"
#include "state/LivePlayer.h"
#include "ui/localization/CountryList.h"

namespace client {

void FlagDisplay::Describe(platform::Description& d) { d.Bind<&FlagDisplay::Image>(); }

std::string FlagDisplay::CodeFor(FlagOwner profile) {
    // For the local player, uses the player's record, since the profile from the service may be outdated.
    if (const auto& player = GameState::Player; player && player->record.id() == profile.playerId) {
        profile.hideCountry = player->record.hide_country();
        if (!player->record.custom_country().empty()) profile.country = player->record.custom_country();
    }
    if (profile.hideCountry || profile.isDeleted || profile.country.empty()) return {};
    if (!profile.isBot) return profile.country;
    // Bots have a flag that matches the player's language.
    const auto& preferences = ServiceLocator::Preferences;
    return !preferences || preferences->IsEnglishPlayer() ? "us" : preferences->Locale();
}

bool FlagDisplay::Render(const FlagOwner* profile) {
    const std::string code = profile ? CodeFor(*profile) : std::string();
    Image->sprite = code.empty() ? platform::Sprite() : FindFlag(code);
    Image->SetEnabled(Image->sprite.texture != nullptr);
    return Image->IsEnabled();
}

} // namespace client
