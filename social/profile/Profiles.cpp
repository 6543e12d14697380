#include "social/profile/Profiles.h"

#include "app/ServiceLocator.h"
#include "lobby/HomeEntries.h"
#include "services/social/SocialManager.h"
#include "social/profile/CustomCountryDialog.h"
#include "social/profile/EditPlayerProfileDialog.h"
#include "social/profile/ExperienceBar.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/profile/PlayerProfileWidget.h"
#include "social/profile/ProfileEditor.h"
#include "ui/Features.h"

namespace client {

void RegisterProfiles(Features& features) {
    features.Widget<AvatarOptionCell>();
    features.Widget<ExperienceBar>();
    features.Widget<PlayerLevelTooltip>();
    features.Widget<PlayerProfilePic>();
    features.Widget<ProfileEditor>();
    features.Layout<EditPlayerProfileDialog>("UI/Dialogs/EditProfileDialog");
    HomeEntries::Get().Button(
        SettingsRow::EditProfile,
        {.icon = "Art/Icons/Pencil",
         .textKey = "settings_edit_profile",
         .open = [] { WrapErrors(EditPlayerProfileDialog::Display()); },
         .isWanted = [] { return ServiceLocator::Social && !ServiceLocator::Social->IsOffline(); },
         .settings = HomeButton::Settings::StayOpen});
    features.Widget<PlayerProfileWidget>();
    game::AddCustomCountryCommand(*features.commands);
    features.Widget<CountryOptionCell>();
    features.Widget<RegionOptions>();
    features.Layout<CustomCountryDialog>("UI/Dialogs/CustomCountryDialog");
    HomeEntries::Get().Button(
        SettingsRow::Country,
        {.icon = "Art/Icons/Flag",
         .textKey = "settings_country",
         .open = [] { WrapErrors(CustomCountryDialog::Display()); },
         .isWanted = [] { return ServiceLocator::Social && !ServiceLocator::Social->IsOffline(); }});
}

} // namespace client
