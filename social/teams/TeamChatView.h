#pragma once

#include "services/social/chat/ChatManager.h"
#include "social/chat/ChatListView.h"
#include "social/teams/TeamDialog.h"

namespace client {

class ChatInput;
class ProgressBar;
class TimeLeftLabel;

/// A request for help in the team's chat, from another member or from the player.
struct HelpRequestItem : ChatItem {
    TeamMemberRequest Request;
    /// The member who asks for help or, if `HasRewardToClaim` is true, a member who has helped the player.
    std::optional<PlayerProfile> Author;
    bool HasRewardToClaim = false; // true only for the player's own request if its reward can be claimed
};

class HelpRequestCell : public ChatCell {
public:
    static void Describe(platform::Description& d);
    bool CanShow(const ChatItem& item) const override { return dynamic_cast<const HelpRequestItem*>(&item); }

private:
    void OnNewDataReceived() override;
    void OnFrame() override;
    void Refresh();
    void OnHelpClicked() { WrapErrors(HelpOrClaim(false)); }
    void OnClaimClicked() { WrapErrors(HelpOrClaim(true)); }
    platform::Task<void> HelpOrClaim(bool isClaim);

    platform::Ref<StateSwitch> state; // states: "asked", "help", "invalid", "busy" or "claim"
    platform::Ref<PlayerProfilePic> Picture;
    platform::Ref<platform::Text> ScreenNameLabel, RequestTypeLabel, RequestDescLabel, QuantityLabel, BusyLabel;
    platform::Ref<ProgressBar> FillBar;
    platform::Seconds lastUpdate{0};
};

/// The team's chat, with messages, news and requests for help.
class TeamChatView : public TeamPage {
public:
    static void Describe(platform::Description& d);
    void Render() override;

private:
    void OnCreated() override;
    void OnFrame() override;
    /// Subscribes to the chat room of the current team.
    void UpdateRoom();
    platform::Task<void> RenderWithProfiles();
    void AddMessages(std::vector<std::shared_ptr<ChatItem>>& items) const;
    void AddRequests(std::vector<std::shared_ptr<ChatItem>>& items) const;
    void ShowRequestButton();
    void OnRequestClicked() { WrapErrors(AskForHelp()); }
    platform::Task<void> AskForHelp();

    platform::Ref<ChatListView> ChatContents;
    platform::Ref<ChatInput> Input;
    platform::Ref<platform::Text> OnlineMemberCountLabel;
    platform::Ref<platform::Node> ReloadingChatScreen, EmptyState, RequestButton, RequestCoolDownButton;
    platform::Ref<TimeLeftLabel> CoolDownLabel;
    std::shared_ptr<ChatRoom> TeamRoom;
    bool wasOpened = false, isLoading = false, needsRender = false, isSendingRequest = false;
};

} // namespace client
