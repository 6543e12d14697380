#include "economy/level_up/LevelUpDialog.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Levels.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;

namespace {

struct LevelUpParameters : AnswerDialogParams<bool> {
    int LevelConfigEtid = 0;
    std::vector<game::Grant> ResourceGrants;
};

const game::LevelState* FindLevelState(const game::Player& player, int levelConfigEtid) {
    const auto state = player.level_state().find(levelConfigEtid);
    return state == player.level_state().end() ? nullptr : &state->second;
}

/// Adds up the rewards of several levels, and sorts coins first.
std::vector<game::Grant> SumRewards(const google::protobuf::RepeatedPtrField<game::Grant>& unseen) {
    auto grants = game::GetFlattenedAndOtherGrants(std::vector<game::Grant>(unseen.begin(), unseen.end()));
    const auto coins = std::ranges::find(grants, game::KnownETs::Coins, &game::Grant::grant_subject_id);
    if (coins != grants.end()) std::rotate(grants.begin(), coins, coins + 1);
    return grants;
}

/// Calls CelebrateLevelUp for each new level, from `seen` + 1 to `reached`. If another dialog has already marked
/// `reached` as seen, calls it for that level only.
void ReportReachedLevels(int seen, int reached) {
    for (int level = std::min(seen + 1, reached); level <= reached; ++level)
        game::FeatureHooks::CelebrateLevelUp(level);
}

platform::DetachedTask<std::vector<game::Grant>> ClaimLevelRewards(int track) {
    const auto* state = FindLevelState(*GameState::Player, track);
    if (!state || state->seen_level_index() >= state->level_index() || state->unseen_grants().empty())
        co_return std::vector<game::Grant>();
    const int seen = state->seen_level_index(), level = state->level_index();
    auto rewards = SumRewards(state->unseen_grants());
    co_await Enqueue(game::CreateAcknowledgeLevelUpCommand(track));
    ReportReachedLevels(seen, level);
    co_return rewards;
}

} // namespace

std::optional<int> LevelUpDialog::HasUnseenLevelUp(const game::Player& player) {
    // Chooses a level-up with rewards if there is one, because the dialog cannot open without rewards.
    std::optional<std::pair<bool, int>> best;
    for (const auto& [etid, state] : player.level_state())
        if (state.seen_level_index() < state.level_index()) {
            const std::pair candidate(state.unseen_grants().empty(), etid);
            best = best ? std::min(*best, candidate) : candidate;
        }
    return best ? std::optional(best->second) : std::nullopt;
}

std::vector<DueReward> LevelUpDialog::FindDue() {
    const auto track = HasUnseenLevelUp(*GameState::Player);
    if (!track) return {};
    const int level = FindLevelState(*GameState::Player, *track)->level_index() + 1;
    return {{"Art/Icons/Star", Loc::alize("level_label", {{"levelNum", std::to_string(level)}}),
             [track] { return ClaimLevelRewards(*track); }, [track] { return Display(*track); }}};
}

bool LevelUpDialog::CheckAndPopLevelUp() {
    const auto unseen = GameState::Player ? HasUnseenLevelUp(*GameState::Player) : std::nullopt;
    if (unseen) WrapErrors(Display(*unseen));
    return unseen.has_value();
}

platform::Task<bool> LevelUpDialog::Display(int levelConfigEtid) {
    static bool isShown = false;
    const ReentrancyGuard guard(isShown);
    // Only one level-up dialog can be open. Rewards that it does not grant stay pending.
    if (!guard) co_return false;
    const auto* state = FindLevelState(*GameState::Player, levelConfigEtid);
    if (!state || state->unseen_grants().empty()) {
        logger.Error("cannot open level up dialog for config etid {} no {}", levelConfigEtid,
                     state ? "grants" : "level state");
        co_return false;
    }
    auto parameters = std::make_shared<LevelUpParameters>();
    parameters->AssetName = "UI/Dialogs/LevelUpDialog";
    parameters->LevelConfigEtid = levelConfigEtid;
    parameters->ResourceGrants = SumRewards(state->unseen_grants());
    co_return co_await ShowForAnswer(std::move(parameters));
}

void LevelUpDialog::Describe(platform::Description& d) {
    using Dialog = LevelUpDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::levelText, &Dialog::XpProgressContainer, &Dialog::TapToOpenContainer, &Dialog::RewardsContainer,
           &Dialog::RewardItems, &Dialog::OnTapToOpen, &Dialog::OnCloseClicked>();
    d.Optional<&Dialog::avatar, &Dialog::xpBar, &Dialog::HeaderContainer>();
}

void LevelUpDialog::Show() {
    const auto& parameters = ParametersAs<LevelUpParameters>();
    ShowPlayer();
    SafeSetActive(HeaderContainer, false);
    SafeSetActive(std::array{TapToOpenContainer, RewardsContainer}, false);
    ChestOpenedRewardItem::PopulateItemsFromGrants(RewardItems, parameters.ResourceGrants);
    WrapErrors(ShowProgressBarTransition());
}

void LevelUpDialog::ShowPlayer() {
    game::LivePlayer& player = *GameState::Player;
    const int track = ParametersAs<LevelUpParameters>().LevelConfigEtid;
    SafeSetText(levelText, std::to_string(game::GetLevelIndex(player, track) + 1));
    if (const int needed = game::GetNextLevelThreshold(player, track, GameTime::Now()); xpBar && needed > 0)
        xpBar->Setup(FindLevelState(player, track)->xp_in_level(), needed);
    else
        SafeSetActive(xpBar, false);
    if (avatar) WrapErrors(LoadPlayerProfileIcon(GetMyPicture(), avatar));
}

platform::Task<void> LevelUpDialog::ShowProgressBarTransition() {
    SafeSetActive(std::array{XpProgressContainer, TapToOpenContainer}, true);
    SafeSetAlpha(XpProgressContainer, 1);
    SafeSetAlpha(TapToOpenContainer, 0);
    TapToOpenContainer->interactable = false;
    co_await platform::Wait(500ms);
    FadeTo(*XpProgressContainer, 0, {750ms});
    FadeTo(*TapToOpenContainer, 1, {750ms});
    co_await platform::Wait(750ms);
    SafeSetActive(HeaderContainer, true);
    SafeSetActive(XpProgressContainer, false);
    TapToOpenContainer->interactable = true;
}

void LevelUpDialog::OnTapToOpen() {
    RewardsContainer->interactable = TapToOpenContainer->interactable = false;
    WrapErrors(OpenTransition());
}

platform::Task<void> LevelUpDialog::OpenTransition() {
    SafeSetAlpha(RewardsContainer, 0);
    SafeSetActive(RewardsContainer, true);
    FadeTo(*RewardsContainer, 1, {250ms});
    FadeTo(*TapToOpenContainer, 0, {250ms});
    co_await platform::Wait(250ms);
    SafeSetActive(TapToOpenContainer, false);
    RewardsContainer->interactable = true;
}

void LevelUpDialog::Close() {
    if (std::exchange(answer, true)) return; // the dialog is already closing
    const int track = ParametersAs<LevelUpParameters>().LevelConfigEtid;
    const auto* state = FindLevelState(*GameState::Player, track);
    const int level = state ? state->level_index() : 0, seen = state ? state->seen_level_index() : 0;
    // Another dialog may have acknowledged the level already. A second command would then be rejected, and a rejected
    // command stops the game.
    if (state && state->seen_level_index() < level) WrapErrors(Enqueue(game::CreateAcknowledgeLevelUpCommand(track)));
    AnswerDialog::Close();
    if (state) ReportReachedLevels(seen, level);
}

} // namespace client
