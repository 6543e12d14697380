#pragma once

#include "lobby/motd/MOTD.h"
#include "state/Commands.h"
#include "ui/Features.h"

namespace game {

PlayerCommand CreateMarkMOTDSeenCommand(std::int64_t motdId);
/// Grants the rewards, once for each message.
PlayerCommand CreateMarkMOTDRewardedCommand(std::int64_t motdId, const std::vector<Grant>& rewards);

} // namespace game

namespace client {

/// All messages of the day, the newest first.
class MOTDManager : public platform::Object {
public:
    /// Reads the messages that the service has sent at the start.
    void Init();
    /// Adds the messages of campaigns that run now.
    platform::Task<void> OnSessionStart(bool isNewDay);
    /// Adds a message; call SortMOTDs after the last one.
    void AddMOTD(MOTD motd);
    void SortMOTDs();

    static bool IsReadable(const MOTD& motd);
    bool HasRelevantMOTDs() const { return std::ranges::any_of(allMotds, &IsReadable); }
    /// Returns the messages that the player may read now.
    std::vector<MOTD> GetRelevantMOTDs() const;
    /// Whether one of the messages in the dialog is unread. That may change during play, when a message begins or its
    /// requirements are met.
    bool HasUnreadMOTDs() const;

private:
    void ParseAll(std::string_view text);
    static bool CheckRequirements(const MOTD& motd);

    std::vector<MOTD> allMotds;
};

/// Shows a dot on the button for the messages while one is unread, because they do not open by themselves every day.
class UnreadMessagesBadge : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();

    platform::Ref<platform::Node> Dot;
};

void RegisterMOTD(Features& features);

} // namespace client
