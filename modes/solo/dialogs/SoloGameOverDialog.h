#pragma once

#include "modes/solo/rules/SoloBoards.h"
#include "platform/core/Task.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Shows the result of a completed board. In a journey, its buttons lead back to the map or claim the prize.
class SoloGameOverDialog : public AnswerDialog<bool> {
public:
    /// Returns false if the player wants to look at the solved board again, true if the player leaves it.
    static platform::Task<bool> Display(game::SoloBoardId board);
    static void Describe(platform::Description& d);

private:
    struct Parameters : AnswerDialogParams<bool> {
        game::SoloBoard Board;
        bool HasContinued = false; // whether the player closed the dialog by tapping to continue
    };
    void Show() override;
    void ShowLeaguePoints();
    void ShowStreak();
    platform::Task<void> OfferStreak();
    std::string ShareText() const;
    void LogShare(std::string_view channel) const;
    const game::SoloBoard& Board() const { return ParametersAs<Parameters>().Board; }

    void OnTapToContinue();
    void OnViewBoard() { CloseWith(false); }
    void OnClaimSoloJourney() { Close(); }
    void OnShareClicked();

    platform::Ref<StateSwitch> DialogState;
    std::vector<platform::Ref<platform::Node>> StarsFilled;
    platform::Ref<platform::Text> TimeLabel, LeaguePointsLabel, BoosterLabel, StreakAmountLabel;
    /// `SoloJourneyOver` is visible if the journey ended while the player solved the board.
    platform::Ref<platform::Node> LeaguePoints, Booster, StreakContainer, SoloJourneyNextBtn, SoloJourneyClaimBtn,
        SoloJourneyPrize, SoloJourneyOver;
    std::vector<platform::Ref<ShopBundleSingleItem>> prizes;
};

} // namespace client
