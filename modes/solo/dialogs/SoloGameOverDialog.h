#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// What a finished board came to. On a journey its buttons lead on.
class SoloGameOverDialog : public AnswerDialog<bool> {
public:
    /// False when the player wants to see the board once more.
    static platform::Task<bool> Display(game::SoloBoardId board);
    static void Describe(platform::Description& d);

private:
    struct Parameters : AnswerDialogParams<bool> {
        game::SoloBoard Board;
        bool GoesOn = false; // to whatever comes next
    };
    void Show() override;
    void ShowLeaguePoints();
    void ShowStreak();
    platform::Task<void> OfferStreak();
    std::string ShareText() const;
    void CountShare(std::string_view way) const;
    const game::SoloBoard& Board() const { return ParametersAs<Parameters>().Board; }

    void OnTapToContinue();
    void OnViewBoard() { CloseWith(false); }
    void OnClaimSoloJourney() { Close(); }
    void OnShareClicked();

    platform::Ref<StateSwitch> DialogState;
    std::vector<platform::Ref<platform::Node>> StarsFilled;
    platform::Ref<platform::Text> TimeLabel, LeaguePointsLabel, BoosterLabel, StreakAmountLabel;
    platform::Ref<platform::Node> LeaguePoints, Booster, StreakContainer, SoloJourneyNextBtn, SoloJourneyClaimBtn,
        SoloJourneyPrize,
        SoloJourneyOver; // it has ended while he solved its puzzle
    std::vector<platform::Ref<ShopBundleSingleItem>> prizes;
};

} // namespace client
