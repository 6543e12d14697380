#pragma once

#include "app/TimeManager.h"
#include "economy/due_rewards/DueRewards.h"
#include "modes/quest/ProgressionQuest.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Announces that the quest has opened. Shown once in each period in which the quest is open.
class ProgressionQuestNewFeatureDialog : public AnswerDialog<bool> {
public:
    static void Describe(platform::Description& d);

private:
    void OnConfirmClicked() { CloseWith(true); }
};
bool IsQuestUnannounced();
/// Announces the quest in a dialog, and then opens the quest. Returns false if there is nothing to announce.
platform::Task<bool> AnnounceQuest();

/// An offer to continue in the quest, paid with coins or a video.
struct QuestOffer {
    std::string source;
    std::function<int()> price;
    std::vector<game::PlayerCommand> commands; // executed together with the payment
    std::string (*formatPrice)(std::int64_t price);
    bool allowsVideo = false;
    game::Time until; // the dialog closes at this time
    /// Keys of the texts that differ between offers; empty if the layout contains the text.
    std::string headerKey = {}, timeKey = {}, continueKey = {};
    bool IsOver() const { return GameTime::Now() >= until; }
};
enum class QuestAnswer { Closed, Declined, Accepted };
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
/// Offers to skip the cooldown between rounds. Returns whether the player accepted, which starts the next round.
platform::Task<bool> OfferToSkipQuestCooldown();
/// Offers to continue after a lost level. Returns whether the player accepted. Giving up ends the round; closing the
/// dialog does not.
platform::Task<bool> OfferQuestRevive();
/// Warns that leaving the level counts as losing it. If the player leaves anyway, records the loss and returns true.
platform::Task<bool> ConfirmLeavingQuestLevel();

/// The coins won in a round, the player's share, and the bots that get the other shares.
struct QuestPrize {
    int pot = 0, share = 0;
    std::vector<std::string> winners; // names of the bots' avatars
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
/// Grants and shows the player's unclaimed share of the quest's coins. Returns false if there is none.
platform::Task<bool> ClaimQuestPrize();
/// Returns the prize that the player has won but not claimed, for example because the game was closed. Empty if there
/// is none.
std::vector<DueReward> FindQuestPrize();

} // namespace client
