#include "social/friends/FriendDialogs.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "match/lifecycle/GameMatchManager.h"
#include "services/social/matches/MatchManager.h"
#include "social/friends/FriendsListManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;

namespace {

struct AboutPlayerParams : AnswerDialogParams<bool> {
    AboutPlayerDialog::Question question;
    PlayerProfile profile;
};

std::string KindOf(const PlayerProfile& profile) { return profile.IsBot ? "bot" : "human"; }
FriendsListManager& Friends() { return *ServiceLocator::FriendsListManager; }

/// The list changes with the service's answer.
Task<bool> Block(std::int64_t playerId, bool isBlocked) {
    co_await LoadingScreen::Display();
    const bool isDone =
        OnlineMatches() && (co_await OnlineMatches()->Service().UpdateBlockList(playerId, isBlocked)).Successful;
    co_await LoadingScreen::Hide();
    if (!isDone) WrapErrors(AlertDialog::Display(Loc::alize(game::Embedded, "oops"), Loc::alize("block_failed_body")));
    co_return isDone;
}

} // namespace

Task<bool> AboutPlayerDialog::Display(Question question, client::PlayerProfile profile) {
    auto parameters = std::make_shared<AboutPlayerParams>();
    parameters->AssetName = "UI/Dialogs/Friends/AboutPlayerDialog";
    parameters->question = std::move(question);
    parameters->profile = std::move(profile);
    return ShowForAnswer(std::move(parameters));
}

void AboutPlayerDialog::Describe(platform::Description& d) {
    using Dialog = AboutPlayerDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::PlayerProfile, &Dialog::TitleText, &Dialog::BodyText, &Dialog::YesText, &Dialog::YesButton,
           &Dialog::OnYesClicked>();
}

void AboutPlayerDialog::Show() {
    const AboutPlayerParams& asked = ParametersAs<AboutPlayerParams>();
    const Question& question = asked.question;
    WrapErrors(PlayerProfile->InitAsOther(asked.profile));
    const Loc::Substitutions names{{"name", asked.profile.ScreenNameWithoutSuffix()}};
    TitleText->SetText(Loc::alize(question.TitleKey, names));
    BodyText->SetText(Loc::alize(question.BodyKey, names));
    YesText->SetText(Loc::alize(question.YesKey));
    YesButton->SetActive(question.OffersYes);
}

platform::Errand<void> AboutPlayerDialog::Agree() {
    const BusyScope busy(isBusy);
    if (!busy) co_return;
    const AboutPlayerParams& asked = ParametersAs<AboutPlayerParams>();
    const bool isDone = co_await asked.question.Yes(asked.profile);
    if (isDone && node) CloseWith(true);
}

Task<bool> SuggestFriend(PlayerProfile profile) {
    Stats::Count(StatsAction::friend_list_new_friend_pop_up, {{StatsProp::type, KindOf(profile)}});
    WrapErrors(Friends().SetFriendAutoPrompted(profile.PlayerId));
    return AboutPlayerDialog::Display({.TitleKey = "friends_list_add_friend_title",
                                       .BodyKey = "friends_list_add_friend_desc",
                                       .YesKey = "friends_add",
                                       .Yes = [](PlayerProfile friendly) -> Task<bool> {
                                           co_await Friends().TryAddNewFriend(friendly.PlayerId, "add_friend_pop_up",
                                                                              true);
                                           co_return true;
                                       }},
                                      std::move(profile));
}

Task<bool> GreetNewFriend(PlayerProfile profile, bool canPlayNow) {
    return AboutPlayerDialog::Display({.TitleKey = "friends_new_header",
                                       .BodyKey = "friends_new_body",
                                       .YesKey = "friends_play_now",
                                       .Yes = [](PlayerProfile friendly) -> Task<bool> {
                                           co_return co_await Friends().StartMatchWithFriend(friendly, "new_friend");
                                       },
                                       .OffersYes = canPlayNow},
                                      std::move(profile));
}

Task<bool> AskToRemoveFriend(PlayerProfile profile) {
    Stats::Count(StatsAction::friend_list_remove_friend, {{StatsProp::type, KindOf(profile)}});
    return AboutPlayerDialog::Display({.TitleKey = "friends_remove_header",
                                       .BodyKey = "friends_remove_body",
                                       .YesKey = "friends_remove",
                                       .Yes = [](PlayerProfile former) -> Task<bool> {
                                           co_return co_await Friends().TryRemoveFriend(former.PlayerId);
                                       }},
                                      std::move(profile));
}

Task<bool> AskToBlock(PlayerProfile profile) {
    return AboutPlayerDialog::Display({.TitleKey = "block_confirm_header",
                                       .BodyKey = "block_confirm_description",
                                       .YesKey = "block_yes",
                                       .Yes = [](PlayerProfile unwanted) { return Block(unwanted.PlayerId, true); }},
                                      std::move(profile));
}

Task<bool> AskToUnblock(PlayerProfile profile) {
    return AboutPlayerDialog::Display({.TitleKey = "unblock_header",
                                       .BodyKey = "unblock_body",
                                       .YesKey = "unblock_yes",
                                       .Yes = [](PlayerProfile forgiven) { return Block(forgiven.PlayerId, false); }},
                                      std::move(profile));
}

void TellThatTheListIsFull() {
    WrapErrors(AlertDialog::Display(
        Loc::alize(game::Embedded, "oops"),
        Loc::alize("friends_list_limit", {{"number", FormatNumber(FriendsListManager::FriendListLimit())}})));
}

} // namespace client
