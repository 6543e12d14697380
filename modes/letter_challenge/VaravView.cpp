#include "modes/letter_challenge/VaravView.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "modes/letter_challenge/VaravLobbyItem.h"
#include "modes/letter_challenge/VaravManager.h"
#include "modes/letter_challenge/VaravRules.h"
#include "platform/core/MainLoop.h"
#include "platform/motion/Move.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/dialogs/KeepStreakDialog.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

namespace {

constexpr std::array feedbackTexts{"varav_feedback_1", "varav_feedback_2", "varav_feedback_3", "varav_feedback_4"};

const game::VaravState& State() { return GameState::Player->record.varav_state(); }
const game::VaravComponent& Tuning() { return game::VaravTuning(*GameState::Player); }

std::string DayText() { return Loc::alize("varav_day", {{"day", FormatNumber(State().streak() + 1)}}); }

const std::string* PlacedWord(int slot) {
    const auto found = State().current_entered_words().find(slot);
    return found == State().current_entered_words().end() ? nullptr : &found->second;
}

/// Returns the command `step`. If it fills the last word, also returns the command that completes the day's challenge,
/// so that both are saved together.
std::vector<game::PlayerCommand> WithCompletion(game::PlayerCommand step, bool fillsSlot) {
    std::vector commands{std::move(step)};
    if (fillsSlot && State().current_entered_words_size() + 1 >= Tuning().word_slot_lengths_size())
        commands.push_back(game::CreateCompleteVaravCommand());
    return commands;
}

/// Returns the rewards for completing the day; nullopt if `results` contains no completion of the day.
std::optional<std::vector<game::Grant>> FindCompletionRewards(const std::vector<game::PlayerCommandResult>& results) {
    if (results.size() < 2 || !results.back().successful()) return std::nullopt;
    const auto& grants = results.back().generic_grants_command_result().grants();
    return std::vector<game::Grant>(grants.begin(), grants.end());
}

} // namespace

// --- A slot

void GameboardWordSlot::Describe(platform::Description& d) {
    d.Bind<&GameboardWordSlot::LetterSlots, &GameboardWordSlot::ChallengePlaceScoreButton,
           &GameboardWordSlot::OnMyScoreTapped>();
}

void GameboardWordSlot::Render(int length, const std::string& entered, const std::string& offered,
                               const std::map<int, std::string>& hints) {
    using enum game::WordlyLetterState;
    const std::string& word = entered.empty() ? offered : entered;
    shownLetters = length;
    for (int i = 0; i < int(LetterSlots.size()); ++i) {
        auto& letter = *LetterSlots[i];
        letter.node->SetActive(i < length);
        const auto hint = hints.find(i);
        const bool isHint = word.empty() && hint != hints.end();
        letter.SetLetter(i < int(word.size()) ? word.substr(i, 1) : isHint ? hint->second : "");
        letter.SetLetterState(!entered.empty() ? Correct : !offered.empty() ? InWord : isHint ? NotUsed : Default);
    }
    SafeSetActive(ChallengePlaceScoreButton, entered.empty() && !offered.empty());
}

Task<void> GameboardWordSlot::PlayScoredAnimation() {
    PlayClip("MyPlacedScore");
    for (int i = 0; i < shownLetters; ++i) {
        platform::PunchPosition(Letter(i), {0, 26}, Seconds(.45), {1, .3f});
        co_await platform::Wait(50ms);
    }
    co_await platform::Wait(400ms);
}

// --- Opening and closing

void VaravView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&VaravView::CoinWidget, &VaravView::DayLabel, &VaravView::RoundLabel, &VaravView::TimerLabel,
           &VaravView::HintCostLabel, &VaravView::TimerContainer, &VaravView::StartTimerContainer,
           &VaravView::HintRvButton, &VaravView::TimeLeftToday>();
    d.Bind<&VaravView::ShuffleButtonSwitch, &VaravView::Letters, &VaravView::CompleteOverlay, &VaravView::MyWordSlots,
           &VaravView::OnHintPaidTapped, &VaravView::OnHintRvTapped, &VaravView::OnShuffleTapped,
           &VaravView::OnHelpTapped>();
    d.Bind<&VaravView::OnStartTimerTapped, &VaravView::startTimerText>();
}

void VaravView::Init(BaseScene& scene, std::string id) {
    ScreenView::Init(scene, std::move(id));
    Letters->changed.Add(*this, [this] { Render(); });
    Letters->enterPressed.Add(*this, [this] {
        for (int slot = 0; slot < int(MyWordSlots.size()); ++slot)
            if (CanSubmitWord(slot, Letters->StagedWord())) return TrySubmitWord(slot);
    });
}

Task<void> VaravView::OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) {
    const auto viewParameters = std::dynamic_pointer_cast<VaravViewParameters>(parameters);
    isNewDay = viewParameters && viewParameters->IsNewDay;
    co_return;
}

void VaravView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    Feature::MarkOpened(game::KnownETs::FeatureVarav);
    PlayClip("MatchStart");
    CoinWidget->Init(game::KnownETs::Coins);
    CompleteOverlay->Clear();
    SafeSetText(DayLabel, DayText());
    ShowTimeLeftToday(*TimeLeftToday);
    for (int i = 0; i < int(MyWordSlots.size()); ++i) MyWordSlots[i]->Init([this, i] { TrySubmitWord(i); });
    const bool isTimed = game::IsVaravTimed(*GameState::Player);
    isTimerActive = false;
    secondsLeft = State().seconds_left();
    SafeSetActive(TimerContainer, isTimed);
    SafeSetActive(StartTimerContainer, isTimed && isNewDay);
    SafeSetText(startTimerText, game::General, "varav_timed_body",
                {{"words", std::to_string(MyWordSlots.size())}, {"seconds", std::to_string(State().seconds_left())}});
    SafeSetText(TimerLabel, FormatNumber(State().seconds_left()));
    Letters->Setup(State().current_letters());
    SetIdle(false);
}

void VaravView::OnShown(bool back) {
    ScreenView::OnShown(back);
    WrapErrors(Begin());
}

Task<void> VaravView::Begin() {
    co_await HowToPlayDialog::DisplayOnce("UI/Varav/VaravTutorialDialog", "VaravTutorialDialog_Seen");
    // Shows the number of the day only now, since the dialog with the rules would cover it.
    if (isNewDay) WrapErrors(FlyUpText::PlayGeneric(DayText()));
    // Older versions of the game could fill all slots without completing the day. Completes such a day now.
    if (game::AreVaravSlotsFull(*GameState::Player) && !State().is_completed()) {
        const auto results = co_await EnqueueTogether({game::CreateCompleteVaravCommand()});
        const auto& grants = results.front().generic_grants_command_result().grants();
        co_return co_await Celebrate({grants.begin(), grants.end()});
    }
    SetIdle(true);
    isTimerActive = game::IsVaravTimed(*GameState::Player) && !StartTimerContainer->IsActive();
}

void VaravView::OnHidding(bool back) {
    isTimerActive = false;
    ScreenView::OnHidding(back);
}

void VaravView::Back() {
    if (!isBusy) ScreenView::Back();
}

void VaravView::SetIdle(bool isIdle) {
    isBusy = !isIdle;
    Letters->SetInteractable(isIdle);
}

// --- Display

void VaravView::Render() {
    ObserveVideos(*this, [this] { Render(); }, [this] { return !isBusy; });
    const int total = Tuning().word_slot_lengths_size(), round = State().current_entered_words_size() + 1;
    SafeSetText(RoundLabel, game::General, "varav_round",
                {{"round", FormatNumber(std::min(round, total))}, {"total", FormatNumber(total)}});
    SafeSetText(HintCostLabel, FormatNumber(Tuning().hint_gem_cost()));
    SafeSetActive(HintRvButton,
                  game::VaravVideoHintsLeft(*GameState::Player) > 0 && game::FeatureHooks::IsRewardedVideoAvailable());
    SafeSetState(ShuffleButtonSwitch, Letters->Staged().empty() ? "shuffle" : "reclaim");
    RenderSlots();
}

void VaravView::RenderSlots(int exceptSlot) {
    const std::string staged = Letters->StagedWord();
    for (int i = 0; i < int(MyWordSlots.size()); ++i) {
        if (i == exceptSlot) continue;
        const bool exists = i < Tuning().word_slot_lengths_size();
        SafeSetActive(MyWordSlots[i], exists);
        if (!exists) continue;
        std::map<int, std::string> hints;
        for (const auto& hint : State().current_hint_states())
            if (hint.word_slot_index() == i) hints[hint.letter_index()] = hint.revealed_letter();
        const std::string* placedWord = PlacedWord(i);
        MyWordSlots[i]->Render(Tuning().word_slot_lengths(i), placedWord ? *placedWord : "",
                               CanSubmitWord(i, staged) ? staged : "", hints);
    }
}

// --- Placing a word

bool VaravView::CanSubmitWord(int slot, const std::string& word) const {
    const auto isPlaced = [&](const auto& placed) { return placed.second == word; };
    return word.size() >= 2 && int(word.size()) == Tuning().word_slot_lengths(slot) && !PlacedWord(slot) &&
           std::ranges::none_of(State().current_entered_words(), isPlaced) && ServiceLocator::Varav->IsWordValid(word);
}

Task<void> VaravView::SubmitWord(int slot) {
    const std::string word = Letters->StagedWord();
    if (isBusy || !CanSubmitWord(slot, word)) co_return;
    SetIdle(false);
    const auto results = co_await EnqueueTogether(WithCompletion(game::CreateSubmitTurnVaravCommand(slot, word), true));
    Stats::Count(StatsAction::daily_varav_set_word, {{StatsProp::word_length, int(word.size())}});
    PlayClip("FlyMyWord");
    RenderSlots(slot); // updates all other slots; this one is updated when the letters have reached it
    co_await FlyLetters(slot);
    Letters->Setup(State().current_letters());
    auto rewards = FindCompletionRewards(results);
    if (!rewards) SetIdle(true); // allows input again, so that the player can start the next word during the animation
    co_await MyWordSlots[slot]->PlayScoredAnimation();
    if (rewards) co_return co_await Celebrate(std::move(*rewards));
    if (!IsActive()) co_return; // the player has left the screen
    PlayClip("FeedbackOverlay");
    WrapErrors(FlyUpText::PlayGeneric(Loc::alize(PickRandom(feedbackTexts))));
}

Task<void> VaravView::FlyLetters(int slot) {
    const auto& staged = Letters->Staged();
    for (int i = 0; i < int(staged.size()); ++i) {
        platform::Node& letter = *staged[i]->node;
        platform::StopTweens(letter);
        platform::MoveInWorldTo(letter, MyWordSlots[slot]->Letter(i).WorldPosition(),
                                {.length = Seconds(.45), .ease = platform::Ease::InOutCubic, .delay = i * 75ms});
    }
    co_await platform::Wait(450ms + int(staged.size()) * 75ms);
}

Task<void> VaravView::Celebrate(std::vector<game::Grant> rewards) {
    SetIdle(false);
    PlayClip("VaravOverlay");
    co_await CompleteOverlay->Show(Loc::alize("varav_completed", {{"streak", FormatNumber(State().streak())}}));
    co_await ChestOpenedDialog::Display(std::move(rewards));
    Stats::Count(StatsAction::daily_varav_win);
    ScreenView::Back();
}

// --- Hints

void VaravView::OnHintPaidTapped() { WrapErrors(BuyHint()); }

Task<void> VaravView::BuyHint() {
    const auto hint = game::NextVaravHint(*GameState::Player);
    if (isBusy || !hint) co_return;
    SetIdle(false);
    PaidOffer offer;
    offer.Price = [] { return std::optional(ResourcePrice{Tuning().hint_gem_cost()}); };
    offer.Buy = [fills = hint->completesWord](ResourcePrice price) {
        return WithCompletion(game::CreateHintVaravCommand(price.Amount), fills);
    };
    auto payment = co_await Pay(std::move(offer));
    if (!payment) co_return SetIdle(true);
    Stats::Count(StatsAction::daily_varav_hint, {{StatsProp::type, "coins"}});
    co_await ShowHint(std::move(payment.Answers));
}

Task<void> VaravView::WatchVideoForHint() {
    const auto hint = game::NextVaravHint(*GameState::Player);
    if (isBusy || !hint || game::VaravVideoHintsLeft(*GameState::Player) < 1) co_return;
    SetIdle(false);
    game::RewardedVideoOffer video{"challenge_hint", "challenge_hint", "", -1};
    video.Reward = WithCompletion(game::CreateHintVaravCommand(0), hint->completesWord);
    auto watched = co_await game::FeatureHooks::WatchRewardedVideo(std::move(video));
    if (!watched || watched.Given.empty()) co_return SetIdle(true);
    Stats::Count(StatsAction::daily_varav_hint, {{StatsProp::type, "RV"}});
    co_await ShowHint(std::move(watched.Given));
}

Task<void> VaravView::ShowHint(std::vector<game::PlayerCommandResult> results) {
    const auto& hint = results.front().hint_varav_result();
    PlayClip("LetterReveal");
    if (hint.completes_word()) {
        Letters->ReturnAllToTray();
        co_await MyWordSlots.at(hint.word_index())->PlayScoredAnimation();
        if (auto rewards = FindCompletionRewards(results)) co_return co_await Celebrate(std::move(*rewards));
    } else if (!Letters->Stage(hint.hinted_letter())) {
        Render();
    }
    SetIdle(true);
}

void VaravView::OnShuffleTapped() {
    if (isBusy) return;
    Letters->Staged().empty() ? Letters->Shuffle() : Letters->ReturnAllToTray();
}

void VaravView::OnHelpTapped() { WrapErrors(HowToPlayDialog::Display("UI/Varav/VaravTutorialDialog")); }

// --- The timed variant

void VaravView::OnStartTimerTapped() {
    SafeSetActive(StartTimerContainer, false);
    isTimerActive = true;
}

void VaravView::OnFrame() {
    if (!isTimerActive || isBusy || ServiceLocator::UI->IsDialogOpen()) return;
    secondsLeft -= platform::MainLoop::Get().FrameDelta().count();
    const int wholeSeconds = std::max(int(std::ceil(secondsLeft)), 0);
    if (wholeSeconds == State().seconds_left()) return;
    WrapErrors(Enqueue(game::CreateVaravUpdateTimerCommand(wholeSeconds)));
    SafeSetText(TimerLabel, FormatNumber(wholeSeconds));
    if (wholeSeconds > 0) return;
    isTimerActive = false;
    WrapErrors(ShowTimeExtend());
}

Task<void> VaravView::ShowTimeExtend() {
    const int seconds = Tuning().timer_seconds();
    const auto answer =
        co_await KeepStreakDialog::Display({.streak = seconds,
                                            .header = Loc::alize("varav_time_up"),
                                            .body = Loc::alize("varav_more_time", {{"seconds", FormatNumber(seconds)}}),
                                            .coins = Tuning().extend_timer_cost(),
                                            .allowsVideo = true,
                                            .reason = "varav_keep_streak",
                                            .createKeepCommands = [seconds](int coins) {
                                                std::vector commands{game::CreateVaravUpdateTimerCommand(seconds)};
                                                if (coins > 0)
                                                    commands.push_back(game::CreateGrantResourceCommand(
                                                        game::KnownETs::Coins, -coins, "varav_turn_extend"));
                                                return commands;
                                            }});
    Stats::Count(StatsAction::daily_varav_out_of_time, {{StatsProp::accepted, IsStreakKept(answer)}});
    if (IsStreakKept(answer)) {
        secondsLeft = seconds;
        isTimerActive = true;
        co_return;
    }
    Stats::Count(StatsAction::daily_varav_lose, {{StatsProp::words_entered, State().current_entered_words_size()},
                                                 {StatsProp::reason, "out_of_time"}});
    ScreenView::Back();
}

} // namespace client
