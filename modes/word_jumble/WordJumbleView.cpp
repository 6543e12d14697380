#include "modes/word_jumble/WordJumbleView.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "modes/word_jumble/WordJumbleManager.h"
#include "modes/word_jumble/WordJumbleRules.h"
#include "platform/motion/Move.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/ObservedRun.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

namespace {

constexpr Seconds fadeDuration{.3};

const game::WordJumbleComponent& Tuning() { return game::WordJumbleTuning(*GameState::Player); }

std::string EntryOf(const google::protobuf::RepeatedPtrField<std::string>& texts, int index) {
    return index < texts.size() ? texts[index] : "";
}

} // namespace

void WordJumbleView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&WordJumbleView::CoinWidget, &WordJumbleView::keyboard, &WordJumbleView::stateSwitch,
           &WordJumbleView::statusStateSwitch, &WordJumbleView::hintCostLabel, &WordJumbleView::rewardLabel,
           &WordJumbleView::rewardRow, &WordJumbleView::phraseLabel, &WordJumbleView::givenLabel>();
    d.Bind<&WordJumbleView::hintIcon, &WordJumbleView::phraseIcon, &WordJumbleView::hintButton,
           &WordJumbleView::letterTiles, &WordJumbleView::phraseTiles, &WordJumbleView::collected,
           &WordJumbleView::nextRound, &WordJumbleView::playNext, &WordJumbleView::OnNextClicked,
           &WordJumbleView::OnHelpClicked, &WordJumbleView::OnHintClicked, &WordJumbleView::OnClaimClicked>();
}

void WordJumbleView::Init(BaseScene& scene, std::string id) {
    ScreenView::Init(scene, std::move(id));
    keyboard->Init({.onLetter = [this](const std::string& letter) { OnLetterEntered(letter); },
                    .onDelete = [this] { OnClear(); },
                    .onEnter = [this] { OnEnter(); }});
}

void WordJumbleView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    Feature::MarkOpened(game::KnownETs::FeatureWordJumble);
    CoinWidget->Init(game::KnownETs::Coins);
    Setup();
}

void WordJumbleView::OnShown(bool back) {
    ScreenView::OnShown(back);
    if (!game::CheckFlag(*GameState::Player, "WordJumbleTutorialDialog_Seen"))
        Stats::Count(StatsAction::jumble_view_info);
    WrapErrors(HowToPlayDialog::DisplayOnce("UI/WordJumble/WordJumbleTutorialDialog", "WordJumbleTutorialDialog_Seen"));
}

const std::vector<platform::Ref<WordJumbleLetterItem>>& WordJumbleView::Tiles() const {
    return (Jumble().IsPhraseRound() ? phraseTiles : letterTiles)->Tiles();
}

// --- Display

void WordJumbleView::Setup() {
    inputDisabled = canClaim = false;
    selectedLetterIndex = 0;
    rewards.clear();
    SafeSetText(hintCostLabel, FormatNumber(Tuning().hint_cost()));
    statusStateSwitch->SetState("default");
    stateSwitch->SetState(Jumble().IsPhraseRound() ? "phrase" : "normal");
    node->LayoutNow();
    Jumble().IsPhraseRound() ? SetupPhraseRound() : SetupNormalRound();
    const auto& tiles = Tiles();
    for (int i = 0; i < int(tiles.size()); ++i) {
        tiles[size_t(i)]->SetHintLetter(EntryOf(Jumble().Week().hints(), i));
        const auto letter = EntryOf(Jumble().Week().letters_entered(), i);
        tiles[size_t(i)]->SetEnteredLetter(letter);
        if (!letter.empty()) selectedLetterIndex = i + 1;
    }
    collected->Render();
    UpdateButtons();
}

void WordJumbleView::SetupNormalRound() {
    const auto& round = *Jumble().GetPuzzleRoundData();
    answer = round.word;
    SafeSetSprite(hintIcon, JumbleWordPicture(round.word));
    letterTiles->Setup(answer);
    for (const int index : round.letterIndices) letterTiles->Tiles()[size_t(index)]->SetSpecial(true);
}

void WordJumbleView::SetupPhraseRound() {
    const auto& puzzle = Jumble().GetPuzzleData();
    answer = puzzle.PhraseLetters();
    SafeSetSprite(phraseIcon, JumblePhrasePicture(puzzle.icon));
    SafeSetText(phraseLabel, puzzle.prompt);
    SafeSetText(givenLabel, puzzle.phraseGiven);
    SafeSetActive(givenLabel, !puzzle.phraseGiven.empty());
    phraseTiles->Setup(puzzle.phraseGuess);
}

void WordJumbleView::UpdateButtons() {
    keyboard->SetEnterEnabled(selectedLetterIndex >= int(answer.size()));
    hintButton->opacity = GetNextHintIndex() >= 0 ? 1 : .4f;
    std::string used;
    if (Jumble().IsPhraseRound())
        for (const auto& tile : phraseTiles->Tiles()) used += tile->Letter();
    collected->DimUsedLetters(std::move(used));
}

// --- Typing

void WordJumbleView::SetLetter(int index, const std::string& letter) {
    WrapErrors(Enqueue(game::CreateWordJumbleSetLetterCommand(letter, index)));
    Tiles()[size_t(index)]->SetEnteredLetter(letter);
}

void WordJumbleView::OnLetterEntered(const std::string& letter) {
    PlayClip("KeyPress");
    collected->CloseOffer();
    if (inputDisabled || selectedLetterIndex >= int(answer.size())) return;
    SetLetter(selectedLetterIndex++, letter);
    UpdateButtons();
}

void WordJumbleView::OnClear() {
    collected->CloseOffer();
    if (inputDisabled || selectedLetterIndex == 0) return;
    SetLetter(--selectedLetterIndex, "");
    UpdateButtons();
}

void WordJumbleView::OnEnter() {
    collected->CloseOffer();
    if (inputDisabled) return;
    std::string entered;
    for (const auto& tile : Tiles()) entered += tile->Letter();
    WrapErrors(entered == answer ? HandleWordEnteredCorrectly() : HandleWordEnteredIncorrectly());
}

Task<void> WordJumbleView::HandleWordEnteredIncorrectly() {
    PlayClip("MatchOverLost");
    inputDisabled = true;
    WrapErrors(statusStateSwitch->SetStateFade("incorrect", fadeDuration));
    std::vector<Task<void>> animations;
    for (const auto& tile : Tiles()) animations.push_back(tile->PlayInvalidAnim());
    for (auto& animation : animations) co_await std::move(animation);
    WrapErrors(statusStateSwitch->SetStateFade("default", fadeDuration));
    inputDisabled = false;
}

Task<void> WordJumbleView::HandleWordEnteredCorrectly() {
    PlayClip("MatchOver");
    inputDisabled = true;
    const bool isPhrase = Jumble().IsPhraseRound();
    for (const auto& tile : Tiles()) tile->SetCorrect();
    // Saves the completed round and grants its reward first. What follows is only animation.
    const auto results = co_await EnqueueTogether({game::CreateWordJumbleRoundCompleteCommand()});
    const auto& grants = results.front().generic_grants_command_result().grants();
    rewards.assign(grants.begin(), grants.end());
    if (isPhrase)
        Stats::Count(StatsAction::jumble_weekly_puzzle_win,
                     {{StatsProp::letters_during_week,
                       int(std::ranges::count_if(Jumble().GetCompletedRoundLetters(), [](const auto& letter) {
                           return !letter.empty() && letter != "?";
                       }))}});
    else
        Stats::Count(StatsAction::jumble_daily_puzzle_win);
    SafeSetText(rewardLabel, rewards.empty() ? "" : AmountText(rewards.front().grant_amount()));
    rewardRow->SetActive(!isPhrase); // hidden for the phrase, whose reward is shown in a separate dialog
    canClaim = true;
    co_await statusStateSwitch->SetStateFade("completed", fadeDuration);
}

// --- Rewards

Task<void> WordJumbleView::Claim() {
    if (!std::exchange(canClaim, false)) co_return;
    if (Jumble().IsPhraseRound()) {
        co_await ChestOpenedDialog::Display(std::exchange(rewards, {}));
        co_return Back();
    }
    ShowNextRound();
    WrapErrors(statusStateSwitch->SetStateFade("collected", fadeDuration));
    co_await FlyLetters();
}

void WordJumbleView::ShowNextRound() {
    ObserveRun(*this, &CurrentDay, [this] { ShowNextRound(); });
    const bool canPlay = Jumble().CanPlayToday();
    playNext->SetActive(canPlay);
    nextRound->node->SetActive(!canPlay);
    if (canPlay) return;
    nextRound->Show({.End = game::NextWordJumbleRound(GameTime::Now()),
                     .TextKey = "word_jumble_next",
                     .Format = &TimeLeftLabel::TwoParts,
                     .AtEnd = TimeLeftLabel::EndText::LastText});
}

Task<void> WordJumbleView::StartNextRound() {
    if (co_await ServiceLocator::WordJumble->BeginToday()) Setup();
}

Task<void> WordJumbleView::FlyLetters() {
    const auto& round = *Jumble().GetPuzzleRoundData();
    const auto targetTiles = collected->TilesOf(Jumble().Week().last_started_round_index());
    PlayClip("FlyMyWord");
    std::vector<platform::Ref<platform::Node>> copies;
    for (size_t i = 0; i < targetTiles.size(); ++i) {
        const platform::Node& from = *letterTiles->Tiles()[size_t(round.letterIndices[i])]->node;
        platform::Node& copy = platform::CopyLook(from, node.Get());
        copy.SetWorldPosition(from.WorldPosition());
        platform::MoveInWorldTo(copy, targetTiles[i]->WorldPosition(), {fadeDuration, platform::Ease::InOutQuad});
        platform::ScaleTo(copy, targetTiles[i]->Scale().x, {fadeDuration, platform::Ease::InOutQuad});
        copies.emplace_back(copy);
    }
    co_await platform::Wait(300ms);
    for (const auto& copy : copies) platform::Destroy(copy);
    collected->Render();
}

// --- Help

void WordJumbleView::OnHelpClicked() {
    Stats::Count(StatsAction::jumble_view_info);
    WrapErrors(HowToPlayDialog::Display("UI/WordJumble/WordJumbleTutorialDialog"));
}

bool WordJumbleView::CanHint(int index) const {
    return EntryOf(Jumble().Week().letters_entered(), index).empty() && EntryOf(Jumble().Week().hints(), index).empty();
}

int WordJumbleView::GetNextHintIndex() const {
    std::vector<int> candidates;
    for (int i = 0; i < int(answer.size()); ++i)
        if (CanHint(i)) candidates.push_back(i);
    return candidates.empty() ? -1 : PickRandom(candidates);
}

Task<void> WordJumbleView::BuyHint() {
    const int index = GetNextHintIndex();
    if (inputDisabled || index < 0) co_return;
    const std::string letter = answer.substr(size_t(index), 1);
    PaidOffer offer;
    offer.Price = [this, index]() -> std::optional<ResourcePrice> {
        if (!CanHint(index)) return std::nullopt;
        return ResourcePrice{Tuning().hint_cost()};
    };
    offer.Buy = [index, letter](ResourcePrice price) {
        return std::vector{game::CreateWordJumbleHintCommand(index, letter, price.Amount)};
    };
    if (!co_await Pay(std::move(offer))) co_return;
    Tiles()[size_t(index)]->SetHintLetter(letter);
    Stats::Count(StatsAction::jumble_hint, {{StatsProp::type, Jumble().IsPhraseRound() ? "weekly" : "daily"}});
    UpdateButtons();
}

} // namespace client
