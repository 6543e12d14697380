#pragma once

#include "modes/letter_challenge/LetterArea.h"
#include "ui/keyboard/LetterLook.h"
#include "ui/ScreenView.h"
#include "ui/widgets/CheerOverlay.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

struct VaravViewParameters : BaseScreenViewParams {
    bool IsNewDay = false; // true for a new challenge, false if the player resumes one
};

/// The slot for one word.
class GameboardWordSlot : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Init(std::function<void()> onPlaced) { placeWord = std::move(onPlaced); }
    /// Shows the entered word or, if there is none, a preview of the word `offered`. If both are empty, shows the
    /// revealed letters; `hints` maps positions to them.
    void Render(int length, const std::string& entered, const std::string& offered,
                const std::map<int, std::string>& hints);
    platform::Node& Letter(int index) const { return *LetterSlots.at(index)->node; }
    platform::Task<void> PlayScoredAnimation();

private:
    void OnMyScoreTapped() { placeWord(); }

    std::vector<platform::Ref<LetterLook>> LetterSlots;
    platform::Ref<platform::Node> ChallengePlaceScoreButton;
    std::function<void()> placeWord;
    int shownLetters = 0;
};

/// The screen of the letter challenge, which the player can leave at any time and continue later.
class VaravView : public ScreenView {
public:
    static void Describe(platform::Description& d);

    void Init(BaseScene& scene, std::string id) override;
    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;
    bool IsProcessingInput() const override { return isBusy; }
    void Back() override;

private:
    void OnFrame() override;
    platform::Task<void> Begin();
    void Render();
    void RenderSlots(int exceptSlot = -1);
    void SetIdle(bool isIdle);

    bool CanSubmitWord(int slot, const std::string& word) const;
    void TrySubmitWord(int slot) { WrapErrors(SubmitWord(slot)); }
    platform::Task<void> SubmitWord(int slot);
    platform::Task<void> FlyLetters(int slot);
    /// Celebrates the completed day, shows its rewards and returns home.
    platform::Task<void> Celebrate(std::vector<game::Grant> rewards);

    void OnHintPaidTapped();
    void OnHintRvTapped() { WrapErrors(WatchVideoForHint()); }
    platform::Task<void> BuyHint();
    platform::Task<void> WatchVideoForHint();
    platform::Task<void> ShowHint(std::vector<game::PlayerCommandResult> results);
    void OnShuffleTapped();
    void OnHelpTapped();
    void OnStartTimerTapped();
    platform::Task<void> ShowTimeExtend();

    platform::Ref<ResourceWidget> CoinWidget;
    platform::Ref<platform::Text> DayLabel, RoundLabel, TimerLabel, HintCostLabel, startTimerText;
    platform::Ref<platform::Node> TimerContainer, StartTimerContainer, HintRvButton;
    platform::Ref<TimeLeftLabel> TimeLeftToday;
    platform::Ref<StateSwitch> ShuffleButtonSwitch;
    platform::Ref<LetterArea> Letters;
    platform::Ref<CheerOverlay> CompleteOverlay;
    std::vector<platform::Ref<GameboardWordSlot>> MyWordSlots;

    bool isNewDay = false, isBusy = false, isTimerActive = false;
    double secondsLeft = 0;
};

} // namespace client
