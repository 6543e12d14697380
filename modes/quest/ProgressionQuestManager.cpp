#include "modes/quest/ProgressionQuestManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "levels/SoloLevels.h"
#include "modes/quest/ProgressionQuestCard.h"
#include "modes/quest/ProgressionQuestDialogs.h"
#include "modes/quest/ProgressionQuestView.h"
#include "modes/solo/rules/SoloBoards.h"
#include "modes/solo/SoloGameScreen.h"
#include "modes/solo/SoloModeManager.h"
#include "modes/wordly/WordlyLobbyItem.h"
#include "modes/wordly/WordlyManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/BoardSizes.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/Features.h"
#include "ui/loading/LoadingCover.h"
#include "ui/places/HomeCards.h"
#include "ui/PlayerIcons.h"
#include "ui/UIManager.h"

namespace client {

using game::QuestRoundState;
using platform::Task;

bool ProgressionQuestManager::IsUnlocked() const { return Feature::IsUnlocked(KnownETs::FeatureProgressionQuest); }
bool ProgressionQuestManager::IsActive() const {
    return GameState::Player && IsUnlocked() && game::FindQuestConfig(*GameState::Player, GameTime::Now());
}

Run ProgressionQuestManager::CurrentRun() const {
    if (!IsActive()) return {};
    const auto state = game::GetRoundState(*GameState::Player, GameTime::Now());
    return {game::ToTime(GetState().round_started_at()).time_since_epoch().count(),
            state != QuestRoundState::Active && state != QuestRoundState::Claimable};
}

const game::ProgressionQuestConfig& ProgressionQuestManager::GetConfig() const {
    const auto* config = game::FindQuestConfig(*GameState::Player, GameTime::Now());
    return config ? *config : game::ProgressionQuestConfig::default_instance();
}
const game::ProgressionQuestState& ProgressionQuestManager::GetState() const {
    return game::GetQuestRound(*GameState::Player, GameTime::Now());
}

ProgressionQuestManager::Cooldown ProgressionQuestManager::CurrentCooldown() const {
    const auto nextRound = game::ToTime(GetState().next_round_at());
    const auto ends = game::QuestPeriodAt(GetConfig().schedule(), GameTime::Now()).ends;
    return {std::min(nextRound, ends), ends < nextRound};
}

const game::QuestOpponents& ProgressionQuestManager::BotInfo() {
    const auto startedAt = game::ToTime(GetState().round_started_at());
    if (!round || round->startedAt != startedAt)
        round = Round{startedAt, game::MakeQuestOpponents(GetConfig(), GetState())};
    return round->opponents;
}

std::string ProgressionQuestManager::AvatarNameOf(int bot) {
    auto pictures =
        PictureService::Current ? PictureService::Current->AvailableProfileImages() : std::vector<std::string>();
    if (pictures.empty()) pictures = {"Bear", "Cat", "Fox", "Frog", "Owl", "Panda", "Rabbit", "Robot"};
    return pictures[BotInfo().avatarSeeds.at(size_t(bot)) % pictures.size()];
}

// --- Rounds

Task<void> ProgressionQuestManager::Play() {
    const ReentrancyGuard guard(isBeginning);
    if (!guard || !IsActive()) co_return;
    auto arguments = std::make_shared<ProgressionQuestViewParams>();
    const auto state = game::GetRoundState(*GameState::Player, GameTime::Now());
    if (state == QuestRoundState::RoundOver && !co_await OfferToSkipQuestCooldown()) co_return;
    if (state == QuestRoundState::NotStarted) co_await Enqueue(game::CreateStartProgressionQuestRoundCommand());
    if (state == QuestRoundState::NotStarted || state == QuestRoundState::RoundOver) {
        Stats::Count(StatsAction::sky_quest_started);
        arguments->startedRound = true;
    }
    if (auto* scene = ServiceLocator::UI->ActiveScene())
        co_await scene->BeginShowScreenAsync("ProgressionQuestView", arguments);
}

Task<void> ProgressionQuestManager::HandleRoundOver(bool didWin) {
    const int level = GetState().level_index();
    const int botsLeft = int(BotInfo().BotsLeftAt(Stage()).size());
    co_await Enqueue(game::CreateProgressionQuestRoundOverCommand(didWin));
    Stats::Count(StatsAction::sky_quest_round_finished,
                 {{StatsProp::level, level}, {StatsProp::won, didWin}, {StatsProp::bots_left, botsLeft}});
}

// --- Levels

Task<bool> ProgressionQuestManager::PlayLevel() {
    const ReentrancyGuard guard(isBeginning);
    if (!guard || game::GetRoundState(*GameState::Player, GameTime::Now()) != QuestRoundState::Active) co_return false;
    co_return co_await (GetConfig().type() == game::Wordly ? PlayWordlyLevel() : PlaySoloLevel());
}

Task<bool> ProgressionQuestManager::PlaySoloLevel() {
    const LoadingCover cover("quest_loading_screen");
    // Creates a board unless the player resumes an interrupted level.
    if (!GetState().has_sologamestate() || !game::IsValidSoloBoard(GetState().sologamestate())) {
        const std::string difficulty = PickRandom(game::BoardSizes);
        auto board = co_await CreateSoloLevel(difficulty);
        if (!board) co_return false;
        co_await Enqueue(game::CreateProgressionQuestSoloLevelStartedCommand(difficulty, std::move(*board)));
    }
    co_await BeginSoloGame({game::SoloBoard::ProgressionQuest}, false);
    co_return true;
}

Task<bool> ProgressionQuestManager::PlayWordlyLevel() {
    const int board = ServiceLocator::WordlyManager->BoardOf(KnownETs::ProgressionQuestWorldyGameBoardLoc);
    co_await ServiceLocator::WordlyManager->RestartBoard(board, 0);
    co_await BeginWordlyGame(board, "quest", true);
    co_return true;
}

Task<void> ProgressionQuestManager::HandleLevelResult(bool didWin) {
    co_await Enqueue(game::CreateProgressionQuestLevelFinishedCommand(didWin));
    if (!didWin) Stats::Count(StatsAction::sky_quest_level_failed, {{StatsProp::level, GetState().level_index()}});
}

Task<void> ProgressionQuestManager::HandlePlayerLost() { return HandleLevelResult(false); }

// --- Registration

namespace {

bool IsQuestActive() { return ServiceLocator::ProgressionQuest && Quest().IsActive(); }
void PlayQuest(const std::string&) {
    if (ServiceLocator::ProgressionQuest) WrapErrors(Quest().Play());
}

/// Whether to show the quest's card on the events page. While the quest is closed, the card shows the time until it
/// opens again.
bool ShouldShowQuestCard() {
    return IsQuestActive() || (ServiceLocator::ProgressionQuest && Quest().IsUnlocked() &&
                               game::FindQuestPeriod(*GameState::Player, GameTime::Now()));
}

} // namespace

void RegisterProgressionQuest(Features& features) {
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<ProgressionQuestCard>(HomeCard::Quest, "UI/ProgressionQuest/ProgressionQuestCarouselItem",
                                        &IsQuestActive);
    HomeCards::Get().SetRank(HomeCard::Quest, [] {
        switch (game::GetRoundState(*GameState::Player, GameTime::Now())) {
        case QuestRoundState::Claimable: return HomeCards::Claimable;
        case QuestRoundState::RoundOver: return HomeCards::Inactive;
        default: return HomeCards::RankByProgress(Quest().Stage(), Quest().GetConfig().levels());
        }
    });
    home.AddEntry<ProgressionQuestCard>(EventsCard::Quest, "UI/ProgressionQuest/ProgressionQuestEventView",
                                        &ShouldShowQuestCard);
    home.AddScreen<ProgressionQuestView>("ProgressionQuestView", "UI/ProgressionQuest/ProgressionQuestView");
    home.AddPrompt(HomePrompt::NewQuest, [](HomeArrival) { return AnnounceQuest(); });
    AddDueRewards(HomePrompt::SoloEventReward, &FindQuestPrize);
    home.AddDestination(KnownETs::FeatureProgressionQuest, &PlayQuest);
    home.AddBadge(HomeBadge::NewEvent, &IsQuestUnannounced);

    game::AddProgressionQuestCommands(*features.commands);
    features.Manager(ServiceLocator::ProgressionQuest);
    game::FeatureHooks::IsProgressionQuestActive = &IsQuestActive;
    game::FeatureHooks::WinQuestLevel = &game::WinQuestLevel;
    WordlyManager::HandleQuestResult = [](bool isWon) { return Quest().HandleLevelResult(isWon); };
    SoloGameScreen::ConfirmLeavingQuest = &ConfirmLeavingQuestLevel;

    features.Layout<ProgressionQuestNewFeatureDialog>("UI/ProgressionQuest/ProgressionQuestNewFeatureDialog");
    features.Layout<ProgressionQuestOfferDialog>("UI/ProgressionQuest/ProgressionQuestLostDialog");
    features.Layout<ProgressionQuestOfferDialog>("UI/ProgressionQuest/ProgressionQuestRoundCooldownDialog");
    features.Layout<ProgressionQuestRewardDialog>("UI/ProgressionQuest/ProgressionQuestRewardDialog");
}

ProgressionQuestManager& Quest() { return *ServiceLocator::ProgressionQuest; }

} // namespace client
