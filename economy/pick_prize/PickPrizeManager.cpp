#include "economy/pick_prize/PickPrizeManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "economy/pick_prize/PickPrizeDialogs.h"
#include "economy/pick_prize/PickPrizeEntry.h"
#include "economy/pick_prize/PickPrizeView.h"
#include "economy/prize_card/PrizeCard.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/LootTables.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/Payment.h"
#include "ui/places/HomeCards.h"
#include "ui/UIManager.h"

namespace client {

using game::Grant;
using platform::DetachedTask;
using platform::Task;

namespace {

constexpr int PickPrizeEtid = game::KnownETs::FeaturePickPrize;

/// Chooses what the other cards show after the player has picked one. Does not use the player's saved random numbers,
/// since these decide real prizes.
PickPrizeManager::Faces ChooseOtherFaces(const game::PickPrizeStage& stage, const std::optional<Grant>& won, int tile) {
    const auto isWon = [&won](const Grant& grant) {
        return won && won->grant_subject_id() == grant.grant_subject_id() &&
               won->grant_amount() == grant.grant_amount();
    };
    const bool hasTile = stage.tile_chance() > 0 && tile && !(won && won->grant_type() == game::CollectionTileGrant);
    PickPrizeManager::Faces others;
    if (won && stage.max_lose_chance() > 0) others.emplace_back();
    if (hasTile) others.emplace_back(game::MakeGrant(game::CollectionTileGrant, tile, 1));
    auto possible = game::GetPossibleGrants(*GameState::Player, stage.loot(), game::ResourceGrant, 0, GameTime::Now());
    Shuffle(possible);
    std::ranges::stable_partition(possible, [&](const Grant& grant) { return !isWon(grant); });
    for (std::size_t i = 0; int(others.size()) < stage.cards() - 1 && !possible.empty(); ++i)
        others.emplace_back(possible[i % possible.size()]);
    Shuffle(others);
    return others;
}

} // namespace

std::vector<Grant> JoinRewards(const google::protobuf::RepeatedPtrField<Grant>& rewards) {
    std::vector<Grant> joined;
    for (const Grant& reward : rewards) {
        const auto same = std::ranges::find_if(joined, [&](const Grant& other) {
            return other.grant_type() == reward.grant_type() && other.grant_subject_id() == reward.grant_subject_id();
        });
        if (same == joined.end())
            joined.push_back(reward);
        else
            same->set_grant_amount(same->grant_amount() + reward.grant_amount());
    }
    return joined;
}

const game::PickPrizeComponent* PickPrizeManager::Content() {
    return GameState::Player ? game::PickPrizeContent(*GameState::Player, PickPrizeEtid) : nullptr;
}

bool PickPrizeManager::IsUnlocked() { return Content() && Feature::IsUnlocked(PickPrizeEtid); }

game::PickPrizeState PickPrizeManager::State() {
    return game::GetPickPrizeState(*GameState::Player, PickPrizeEtid, GameTime::Now());
}

int PickPrizeManager::ShownStage() {
    const auto state = State();
    return state.cooldown() ? 0 : std::min(state.stage(), Content()->stages_size() - 1);
}

int PickPrizeManager::RetryCoinCost() { return game::PriceAfter(Content()->retry_costs(), State().retry_count()); }

int PickPrizeManager::PlayAgainCoinCost() {
    return game::PriceAfter(Content()->play_again_costs(), State().completed_count());
}

Task<void> PickPrizeManager::BeginPlay(std::string source) {
    auto* scene = ServiceLocator::UI->ActiveScene();
    if (!scene || !scene->InputEnabled() || !ServiceLocator::UI->IsSceneActive(UIManager::HomeScene)) co_return;
    Stats::Count(StatsAction::pap_view_ui, {{StatsProp::source, source}});
    co_await scene->BeginShowScreenAsync(PickPrizeView::ScreenId);
}

DetachedTask<PickPrizeManager::Faces> PickPrizeManager::PickNextReward() {
    const auto state = State();
    const auto& content = *Content();
    if (!game::CanPick(state, content)) co_return Faces();
    const auto commandResult = co_await Enqueue(game::CreatePickPrizeCommand(PickPrizeEtid, state.stage()));
    if (!commandResult.has_pick_prize_result()) co_return Faces();
    const auto& result = commandResult.pick_prize_result();
    const std::optional<Grant> won = result.has_reward() ? std::optional(result.reward()) : std::nullopt;
    Faces faces = ChooseOtherFaces(content.stages(state.stage()), won, state.tile_etid());
    faces.insert(faces.begin(), won);
    co_return faces;
}

DetachedTask<bool> PickPrizeManager::Retry() {
    co_return bool(co_await Pay({.Price = []() -> std::optional<ResourcePrice> {
                                     if (!State().lost()) return {};
                                     return ResourcePrice{RetryCoinCost()};
                                 },
                                 .Buy =
                                     [](ResourcePrice price) {
                                         return std::vector{
                                             game::CreatePickPrizeRetryCommand(PickPrizeEtid, price.Amount)};
                                     }}));
}

DetachedTask<bool> PickPrizeManager::PlayAgain(bool withVideo) {
    bool isPaid = false;
    if (withVideo) {
        constexpr const char* reason = "pick_prize_play_again";
        isPaid = bool(co_await game::FeatureHooks::WatchRewardedVideo(
            {reason, reason, "", -1, {game::CreatePickPrizePlayAgainCommand(PickPrizeEtid, 0)}}));
    } else {
        isPaid = bool(co_await Pay({.Price = []() -> std::optional<ResourcePrice> {
                                        if (!State().cooldown())
                                            // The cooldown has ended meanwhile, so the next game is free.
                                            return ResourcePrice{0};
                                        return ResourcePrice{PlayAgainCoinCost()};
                                    },
                                    .Buy =
                                        [](ResourcePrice price) {
                                            return std::vector{
                                                game::CreatePickPrizePlayAgainCommand(PickPrizeEtid, price.Amount)};
                                        }}));
    }
    if (isPaid) Stats::Count(StatsAction::pap_play, {{StatsProp::type, withVideo ? "VR" : "coins"}});
    co_return isPaid;
}

DetachedTask<void> PickPrizeManager::Exit() {
    const auto state = State();
    StatsProps properties{{StatsProp::level, state.stage()}, {StatsProp::result, state.lost() ? "lose" : "win"}};
    const auto tile = std::ranges::find(state.rewards(), game::CollectionTileGrant, &Grant::grant_type);
    if (!state.lost() && tile != state.rewards().end())
        properties[StatsProp::cosmetic] = ET::GetName(tile->grant_subject_id());
    Stats::Count(StatsAction::pap_exit_game, properties);
    co_await Enqueue(game::CreatePickPrizeExitCommand(PickPrizeEtid));
}

void RegisterPickPrize(Features& features) {
    game::AddPickPrizeCommands(*features.commands);
    features.Manager(ServiceLocator::PickPrize);
    features.Widget<PickPrizeStageItem>();
    features.Widget<PrizeCard>();
    features.Layout<PickPrizeLandingDialog>("UI/PickPrize/PickPrizeLandingDialog");
    features.Layout<PickPrizeLoseDialog>("UI/PickPrize/PickPrizeLoseDialog");
    features.Layout<PickPrizeExitDialog>("UI/PickPrize/PickPrizeExitDialog");
    for (const char* layout : {PickPrizeTutorial, PickPrizeReminder}) features.Layout<HowToPlayDialog>(layout);
    HomeEntries& home = HomeEntries::Get();
    home.AddScreen<PickPrizeView>(PickPrizeView::ScreenId, "UI/PickPrize/PickPrizeView");
    home.AddEntry<PickPrizeEntry>(HomeReminder::PickPrize, "UI/PickPrize/PickPrizeHUDButton",
                                  &PickPrizeManager::IsUnlocked);
    home.AddEntry<PickPrizeEntry>(HomeCard::PickPrize, "UI/PickPrize/PickPrizeCarouselItem",
                                  &PickPrizeManager::IsUnlocked);
    HomeCards::Get().SetRank(HomeCard::PickPrize, [] {
        return game::CanPick(PickPrizeManager::State(), *PickPrizeManager::Content()) ? HomeCards::DailyGame
                                                                                      : HomeCards::Inactive;
    });
    home.AddEntry<PickPrizeEntry>(MatchListRow::PickPrize, "UI/PickPrize/PickPrizeLobbyItem", [] {
        return PickPrizeManager::IsUnlocked() && PickPrizeManager::State().completed_count() == 0;
    });
    home.AddPrompt(HomePrompt::PickPrize, [](HomeArrival) { return RemindOfPickPrize(); });
    home.AddDestination(PickPrizeEtid,
                        [](const std::string& source) { WrapErrors(PickPrizeManager::BeginPlay(source)); });
}

} // namespace client
