#include "social/profile/Profiles.h"

#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "services/social/SocialManager.h"
#include "social/profile/CustomCountryDialog.h"
#include "social/profile/PlayerCard.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/profile/PlayerProfileWidget.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"

namespace client {

void RegisterProfiles(Features& features) {
    features.Widget<EventLeaderboardWidget>();
    features.Layout<EventLeaderboardCell>("UI/Widgets/EventLeaderboardCell");
    features.Widget<ExperienceBar>();
    features.Widget<PlayerProfilePic>();
    features.Layout<PlayerProfileDialog>("UI/Dialogs/PlayerStats/PlayerProfileDialog");
    features.Layout<PlayerStatsDialog>("UI/Dialogs/PlayerStats/PlayerStats");
    features.Layout<PlayerVsStatsDialog>("UI/Dialogs/PlayerStats/PlayerVsStatsDialog");
    PlayerProfilePic::ShowCard = [](const PlayerProfile& profile) { WrapErrors(PlayerCard::Display(profile)); };
    features.Widget<PlayerProfileWidget>();
    game::AddCustomCountryCommand(*features.commands);
    features.Widget<CountryOptionCell>();
    features.Widget<RegionOptions>();
    features.Layout<CustomCountryDialog>("UI/Dialogs/CustomCountryDialog");
    const auto showMyCard = [] { WrapErrors(PlayerCard::Display(ServiceLocator::Social->Me())); };
    HomeEntries::Get().AddDestination(game::KnownETs::FeaturePlayerProfile,
                                      [showMyCard](const std::string&) { showMyCard(); });
    HomeEntries::Get().AddButton(SettingsRow::Statistics,
                                 {.icon = "Art/Icons/Stats", .textKey = "settings_statistics", .open = showMyCard});
    HomeEntries::Get().AddButton(
        SettingsRow::Country,
        {.icon = "Art/Icons/Flag",
         .textKey = "settings_country",
         .open = [] { WrapErrors(CustomCountryDialog::Display()); },
         .isVisible = [] { return ServiceLocator::Social && !ServiceLocator::Social->IsOffline(); },
         .settings = HomeButton::Settings::StayOpen});
}

} // namespace client
