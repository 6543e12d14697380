#pragma once

#include "modes/survivor/SurvivorSeat.h"
#include "platform/draw/Text.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

struct SurvivorRoundResult {
    bool Victory = false;
    int LetterPoints = 0, TaskPoints = 0; // points that the round earned for the ranking
};

/// Shows which opponents the round has eliminated. The player can start the next round, pay coins to continue after a
/// lost round, or leave. Display() returns whether the next round was started.
class SurvivorRoundEndDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(SurvivorRoundResult round);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnEscapePressed() override {
        GetSubject<SurvivorRoundResult>().Victory ? OnContinueClicked() : OnCloseClicked();
    }
    void OnContinueClicked() { WrapErrors(StartNextRound()); }
    void OnBuyBackInClicked() { WrapErrors(BuyBackIn()); }
    void OnCloseClicked() { WrapErrors(GiveUp()); }
    platform::Task<void> StartNextRound();
    platform::Task<void> BuyBackIn();
    platform::Task<void> GiveUp();
    platform::Task<void> OfferCoins();
    void ReportAndClose(const char* result);
    void ShowSeats();
    platform::Task<void> PlayElimination(platform::Ref<SurvivorSeat> seat, std::chrono::milliseconds delay);
    void RenderPlayerCounts();
    void ShowPlace();

    platform::Ref<StateSwitch> VictorySwitch;
    platform::Ref<platform::Text> HeaderLabel, QualifiedRoundLabel, PlayersRemainingLabel, PlayersEliminatedAmountLabel,
        BuyBackInCostLabel, LetterPointsLabel, TaskPointsLabel, TotalPointsLabel, PlaceLabel;
    std::vector<platform::Ref<ShopBundleSingleItem>> Prizes; // the prizes for the player's current place
    platform::Ref<ResourceWidget> CoinWidget;
    platform::Ref<PlayerProfilePic> MyProfile;
    std::vector<platform::Ref<SurvivorSeat>> BotProfiles;
    int eliminatedShown = 0;
    bool isLocked = false; // true while a button's action is in progress; further taps are ignored
};

} // namespace client
