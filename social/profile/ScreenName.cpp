#include "social/profile/ScreenName.h"

#include "app/ServiceLocator.h"
#include "app/util/Unicode.h"
#include "protocol/Limits.h"
#include "services/social/LastProfile.h"
#include "services/social/SocialManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"

namespace client {

const char* GetNameErrorKey(int errorCode) {
    using enum game::Refusal;
    switch (game::Refusal(errorCode)) {
    case NameTooShort: return "screen_name_too_short";
    case NameIsRude: return "screen_name_profane";
    case NameTaken: return "screen_name_taken";
    case NameChangedTooOften: return "screen_name_too_frequent";
    case NameTooLong: return "screen_name_too_long";
    case NameHasNumberSign: return "team_error_name_sign";
    default: return "screen_name_unknown_error";
    }
}

int ValidateScreenName(const std::string& name) {
    constexpr int maxLength = 30; // in UTF-16 units
    static_assert(maxLength <= game::Limits::MaxScreenNameLength);
    const int length = int(ToUtf16(name).size());
    return length < game::Limits::MinScreenNameLength ? int(game::Refusal::NameTooShort)
           : length > maxLength                       ? int(game::Refusal::NameTooLong)
           : name.contains('#')                       ? int(game::Refusal::NameHasNumberSign)
                                                      : 0;
}

platform::Task<int> SendScreenName(std::string name, std::string avatarUrl) {
    const auto social = ServiceLocator::Social;
    int error = ServiceError::RequestTimedOutErrorCode;
    if (co_await social->SendNamesChosenOffline()) error = co_await social->UpdateScreenName(name, avatarUrl);
    if (!error) TakeRefusedName(); // the player does not have to choose another name again
    if (error != ServiceError::RequestTimedOutErrorCode) co_return error;
    if (const int validationError = ValidateScreenName(name)) co_return validationError;
    social->ChangeNameOffline(std::move(name), avatarUrl);
    co_return ServiceError::OK;
}

/// Changes the player's picture. The request also contains the name, so this function first loads the current name: the
/// player may have changed it on another device.
platform::Task<int> ChangePicture(std::string avatarUrl) {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (!co_await social->SendNamesChosenOffline()) co_return ServiceError::RequestTimedOutErrorCode;
    const auto profiles = co_await social->RefreshPlayerProfiles({social->Me().PlayerId});
    const PlayerProfile& currentProfile = profiles.empty() ? social->Me() : profiles.begin()->second;
    co_return co_await social->UpdateScreenName(currentProfile.ScreenName, std::move(avatarUrl));
}

std::string MyAvatarUrl() { return ServiceLocator::Social->Me().AvatarUrl; }

platform::Task<bool> ChangeScreenName(std::string name, std::string avatarUrl) {
    const bool isPictureOnly = name.empty();
    const int error = co_await WithLoadingScreen(
        isPictureOnly ? ChangePicture(std::move(avatarUrl)) : SendScreenName(std::move(name), std::move(avatarUrl)),
        Loc::alize("screen_name_loading_title"), Loc::alize("screen_name_loading_body"));
    if (error)
        WrapErrors(AlertDialog::DisplayFailure(
            Loc::alize("alert_generic_error_header"),
            Loc::alize(isPictureOnly ? "alert_profile_picture_failed" : GetNameErrorKey(error))));
    co_return !error;
}

} // namespace client
