#pragma once

#include "app/TimeManager.h"
#include "economy/due_rewards/DueRewards.h"
#include "modes/quest/ProgressionQuest.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Says once for each quest that it has begun.
class ProgressionQuestNewFeatureDialog : public AnswerDialog<bool> {
public:
    static void Describe(platform::Description& d);

private:
    void OnConfirmClicked() { CloseWith(true); }
};
bool IsQuestUnannounced();
/// For arrivals at home.
platform::Task<bool> AnnounceQuest();

/// Something that keeps the player in the quest, for coins or a video.
struct QuestOffer {
    std::string source;
    std::function<int()> price;
    std::vector<game::PlayerCommand> marks; // run together with the payment
    std::string (*priceText)(std::int64_t price);
    bool allowsVideo = false;
    game::Time until;                                     // then it closes by itself
    std::string headerKey = {}, timeKey = {}, goKey = {}; // where the layout leaves a text open
    bool IsOver() const { return GameTime::Now() >= until; }
};
enum class QuestAnswer { Left, Declined, Accepted };
class ProgressionQuestOfferDialog : public AnswerDialog<QuestAnswer> {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnResumeClicked() { WrapErrors(PayCoins()); }
    void OnVideoClicked() { WrapErrors(WatchVideo()); }
    void OnGiveUpClicked();
    platform::Task<void> PayCoins();
    platform::Task<void> WatchVideo();

    platform::Ref<platform::Text> coinCostLabel, headerText;
    std::vector<platform::Ref<platform::Text>> goTexts;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Node> videoButton;
    bool isBusy = false;
};
/// After a round, while the next one may not begin yet. True when it has begun all the same.
platform::Task<bool> OfferToSkipQuestCooldown();
/// After a lost level. True when he is in again; whoever declines has ended his round.
platform::Task<bool> OfferQuestRevive();
/// Whoever leaves a level has lost it. False when he stays.
platform::Task<bool> AskToLeaveQuestLevel();

/// What the player has won, and with whom he shares it.
struct QuestPrize {
    int pot = 0, share = 0;
    std::vector<std::string> winners; // their pictures
};
class ProgressionQuestRewardDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(QuestPrize prize);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> totalCoinsLabel, rewardedCoinsLabel, shareText;
    platform::Ref<platform::Node> botProfileTemplate, botRow1, botRow2;
    platform::Ref<PlayerProfilePic> playerProfile;
};
/// Gives him his share and shows it. False when there is none.
platform::Task<bool> ClaimQuestPrize();
/// For who has left the game at the top of the tower.
std::vector<DueReward> FindQuestPrize();

} // namespace client
