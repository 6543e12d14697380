#include "match/lobby/MatchPrompts.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/MissedResults.h"
#include "match/lobby/EndedMatches.h"
#include "match/lobby/MatchEndSummaryDialog.h"
#include "match/lobby/MatchOpener.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Task;

namespace {

constexpr const char *promptCooldownTimer = "new_game_cooldown", *neverPromptFlag = "new_game_ignore";
constexpr int cooldownSeconds = 172'800;

struct NewGameParams : AnswerDialogParams<bool> {
    bool hasNoMatches = false;
};

const game::Player& PlayerRecord() { return GameState::Player->record; }

Task<bool> PromptEndedMatches(HomeArrival) {
    if (!OnlineMatches() || !Feature::IsUnlocked(game::KnownETs::FeatureAutoMatchEnd)) co_return false;
    const auto& recorded = PlayerRecord().recent_matches_completed();
    auto unseen = FindUnseenMatches(OnlineMatches()->AllMatches(), {recorded.begin(), recorded.end()}, UnixNow());
    // Draws are recorded like all other matches, but not shown in the summary.
    const auto draws = std::ranges::stable_partition(unseen, std::not_fn(&Match::WasDraw));
    WrapErrors(RecordMissedResults({draws.begin(), draws.end()}));
    unseen.erase(draws.begin(), draws.end());
    if (unseen.empty()) co_return false;
    co_return co_await MatchEndSummaryDialog::Display(std::move(unseen));
}

/// Offers a new match. Only does so when the game has just started; after that, the button on the home screen is
/// enough.
Task<bool> PromptNewMatch(HomeArrival arrival) {
    if (arrival != HomeArrival::Start || !OnlineMatches() || !Feature::IsUnlocked(game::KnownETs::InvitePrompt))
        co_return false;
    // Offers no match if the game has already started a match with a bot in this session.
    if (GameState::DidInstantBotCreate || GameState::BotMatchesActivatedThisSession > 0) co_return false;
    if (game::CheckFlag(PlayerRecord(), neverPromptFlag) || OnlineMatches()->CountMyTurns() > 0) co_return false;
    if (game::GetTimeSinceTimer(PlayerRecord(), promptCooldownTimer, GameTime::Now()) < cooldownSeconds)
        co_return false;
    const bool wantsMatch = co_await NewGamePromptDialog::Display(OnlineMatches()->CountUnfinishedMatches() == 0);
    if (wantsMatch) co_await PlayNewMatch("new-game-prompt");
    co_return true;
}

Task<bool> PromptBoardSize(HomeArrival arrival) {
    if (arrival != HomeArrival::AfterMatch || !BoardSizeReminderDialog::ShouldDisplay()) co_return false;
    const std::string chosenSize = co_await BoardSizeReminderDialog::Display();
    if (chosenSize.empty()) co_return true;
    GameState::SetCurrentGameDifficulty(chosenSize);
    co_await PlayNewMatch("board-size");
    co_return true;
}

} // namespace

void RegisterMatchPrompts() {
    HomeEntries& home = HomeEntries::Get();
    home.AddPrompt(HomePrompt::EndedMatches, &PromptEndedMatches);
    home.AddPrompt(HomePrompt::NewMatch, &PromptNewMatch);
    home.AddPrompt(HomePrompt::BoardSize, &PromptBoardSize);
}

// --- New match

Task<bool> NewGamePromptDialog::Display(bool hasNoMatches) {
    auto parameters = std::make_shared<NewGameParams>();
    parameters->AssetName = "UI/Dialogs/NewGamePromptDialog";
    parameters->hasNoMatches = hasNoMatches;
    return ShowForAnswer(std::move(parameters));
}

void NewGamePromptDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&NewGamePromptDialog::BodyText, &NewGamePromptDialog::OnOkClicked, &NewGamePromptDialog::OnDismissClicked>();
}

void NewGamePromptDialog::Show() {
    BodyText->SetText(
        Loc::alize(ParametersAs<NewGameParams>().hasNoMatches ? "new_game_prompt_none" : "new_game_prompt_waiting"));
}

void NewGamePromptDialog::OnDismissClicked() {
    isAnswerSaved = true;
    WrapErrors(Enqueue(game::CreateSetFlagCommand(neverPromptFlag, 1)));
    Close();
}

void NewGamePromptDialog::Close() {
    if (!std::exchange(isAnswerSaved, true))
        WrapErrors(Enqueue(game::CreateSetTimerCommand(promptCooldownTimer, GameTime::Now())));
    AnswerDialog::Close();
}

// --- Board sizes

bool BoardSizeReminderDialog::ShouldDisplay() {
    const int variant = GetExperimentVariant(*GameState::Player, ExperimentNames::BoardSizeReminder);
    const auto count = [](const char* counter) { return game::GetCounterValue(PlayerRecord(), counter); };
    return variant > 0 && !game::CheckFlag(PlayerRecord(), "board_size_reminder_seen") &&
           count("EasyMatchesStartedByPlayer") <= 0 && count("MediumMatchesStartedByPlayer") <= 0 &&
           count("HardMatchesStartedByPlayer") >= (variant == 1 ? 2 : 10);
}

Task<std::string> BoardSizeReminderDialog::Display() {
    return ShowForAnswer<std::string>("UI/Dialogs/BoardSizeReminderDialog");
}

void BoardSizeReminderDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&BoardSizeReminderDialog::Difficulty, &BoardSizeReminderDialog::playButton,
           &BoardSizeReminderDialog::OnPlayClicked>();
}

void BoardSizeReminderDialog::Show() {
    playButton->interactable = false;
    Difficulty->Init("", [this](const std::string& chosen) {
        selectedSize = chosen;
        playButton->interactable = true;
    });
    WrapErrors(Enqueue(game::CreateSetFlagCommand("board_size_reminder_seen", 1)));
    Stats::Count(StatsAction::view_board_size_reminder);
}

} // namespace client
