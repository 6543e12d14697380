#include "economy/points_chest/PointsChestManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "economy/points_chest/PointsChestCarouselItem.h"
#include "economy/points_chest/PointsChestDialog.h"
#include "economy/points_chest/PointsChestRewardPickDialog.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeCards.h"

namespace client {

using platform::Task;

namespace {

/// Returns the text for one turn or for several, depending on `turns`.
std::string LocaliseTurns(std::string key, int turns) {
    return Loc::alize(turns > 1 ? key + "_plural" : key, {{"turns", std::to_string(turns)}});
}

/// Returns the progress that a turn has brought, to be shown in a progress bar after the turn.
TurnProgress DescribeTurn(const game::PointsChestState& before, const game::PointsChestState& now) {
    const game::PointsChestComponent& content = *PointsChestManager::Content();
    if (!game::IsChestUnlocked(before))
        return {.Icon = PointsChestManager::PictureOf(0),
                .Text = now.turns_to_unlock() < 1
                            ? Loc::alize("points_chest_new")
                            : LocaliseTurns("points_chest_turns_to_unlock_long", now.turns_to_unlock()),
                .Before = content.turns_cooldown() - before.turns_to_unlock(),
                .Now = content.turns_cooldown() - now.turns_to_unlock(),
                .Goal = content.turns_cooldown()};
    const int tier = game::NextTier(content, before.points()), goal = content.tiers(tier).points_needed();
    const std::string turns = game::CanOpenChest(now)
                                  ? Loc::alize("points_chest_turns_opening_now")
                                  : LocaliseTurns("points_chest_turns_to_open_short", now.turns_to_open());
    return {.Icon = PointsChestManager::PictureOf(tier),
            .Text = fmt::format("{} · {}", Loc::alize("points_chest_letters"), turns),
            .Before = std::min(before.points(), goal),
            .Now = std::min(now.points(), goal),
            .Goal = goal};
}

Task<bool> PromptToPick(HomeArrival) {
    if (!PointsChestManager::CanOpenChest()) co_return false;
    co_await PointsChestRewardPickDialog::Display();
    co_return true;
}

} // namespace

void PointsChestManager::Init() { MatchHooks::TurnTaken.Add(*this, &PointsChestManager::OnTurnTaken); }

bool PointsChestManager::IsUnlocked() { return Content() && Feature::IsUnlocked(game::KnownETs::FeaturePointsChest); }

game::PointsChestState PointsChestManager::State() { return game::GetPointsChest(*GameState::Player); }

const game::PointsChestComponent* PointsChestManager::Content() {
    return GameState::Player ? ET::Find<game::PointsChestComponent>(game::PointsChestEtid(*GameState::Player))
                             : nullptr;
}

std::string PointsChestManager::TurnsText() {
    const auto chest = State();
    return game::IsChestUnlocked(chest) ? LocaliseTurns("points_chest_turns_to_open", chest.turns_to_open())
                                        : LocaliseTurns("points_chest_turns_to_unlock", chest.turns_to_unlock());
}

std::string PointsChestManager::PictureOf(int tier) {
    return fmt::format("Art/Prizes/Chest{}", std::clamp(tier, 0, 3));
}

void PointsChestManager::Open() {
    if (CanOpenChest())
        WrapErrors(PointsChestRewardPickDialog::Display());
    else
        WrapErrors(PointsChestDialog::Display());
}

void PointsChestManager::OnTurnTaken(const TurnSummary& turn) {
    lastTurnProgress.reset();
    if (turn.IsCounted && turn.Match.IsClassicMatch() && IsUnlocked() && !CanOpenChest())
        WrapErrors(CountTurn(int(turn.Letters.size())));
}

Task<void> PointsChestManager::CountTurn(int correctLetters) {
    const auto before = State();
    co_await Enqueue(game::CreatePointsChestIncPointsCommand(correctLetters));
    const auto now = State();
    // If a new chest has started, there is no progress to show.
    if (now.turns_to_open() > before.turns_to_open()) co_return;
    lastTurnProgress = DescribeTurn(before, now);
    lastTurnProgress->Open = &PointsChestManager::Open;
    // Prevents the home screen from announcing the chest as a new feature.
    Feature::MarkOpened(game::KnownETs::FeaturePointsChest);
}

Task<std::optional<game::Grant>> PointsChestManager::PickReward(int pickedIndex) {
    const auto commandResult = co_await Enqueue(game::CreatePointsChestPickRewardCommand(pickedIndex));
    const auto& given = commandResult.generic_grants_command_result().grants();
    if (given.empty()) co_return std::nullopt;
    co_return given[0];
}

void RegisterPointsChest(Features& features) {
    game::AddPointsChestCommands(*features.commands);
    features.Manager(ServiceLocator::PointsChest);
    features.Layout<PointsChestDialog>("UI/Dialogs/PointsChestDialog");
    features.Layout<PointsChestRewardPickDialog>("UI/Dialogs/PointsChestRewardPickDialog");
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<PointsChestCarouselItem>(HomeCard::PointsChest, "UI/Carousel/PointsChestCarouselItem",
                                           &PointsChestManager::IsUnlocked);
    HomeCards::Get().SetRank(HomeCard::PointsChest, [] {
        const auto chest = PointsChestManager::State();
        if (PointsChestManager::CanOpenChest()) return HomeCards::Claimable;
        constexpr int nearlyReadyTurns = 10;
        return game::IsChestUnlocked(chest)
                   ? HomeCards::RankByProgress(nearlyReadyTurns - chest.turns_to_open(), nearlyReadyTurns)
                   : HomeCards::DefaultRank;
    });
    home.AddPrompt(HomePrompt::PointsChest, &PromptToPick);
    home.AddDestination(game::KnownETs::FeaturePointsChest, [](const std::string&) { PointsChestManager::Open(); });
    TurnProgressBars::Add(TurnProgressBars::PointsChest, [](const TurnSummary&) {
        return ServiceLocator::PointsChest ? ServiceLocator::PointsChest->LastTurnProgress() : std::nullopt;
    });
}

} // namespace client
