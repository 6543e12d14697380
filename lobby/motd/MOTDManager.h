#pragma once

#include "lobby/motd/MOTD.h"
#include "state/Commands.h"
#include "ui/Features.h"

namespace game {

PlayerCommand CreateMarkMOTDSeenCommand(std::int64_t motdId);
/// Gives the rewards of a message, only once for each message.
PlayerCommand CreateMarkMOTDRewardedCommand(std::int64_t motdId, const std::vector<Grant>& rewards);

} // namespace game

namespace client {

/// Holds all messages of the day, the newest first.
class MOTDManager : public platform::Object {
public:
    /// Parses the messages that the service has sent at startup.
    void Init();
    /// Adds the messages of the campaigns that the service has sent at sign-in.
    platform::Task<void> OnSessionStart(bool isNewDay);
    /// Adds a message at the end. Call SortMOTDs after the last one.
    void AddMOTD(MOTD motd);
    void SortMOTDs();

    static bool IsVisibleToPlayer(const MOTD& motd);
    bool HasRelevantMOTDs() const { return std::ranges::any_of(allMotds, &IsVisibleToPlayer); }
    /// Returns the messages that this player may see now. The dialog shows only the first `MOTDDialog::maxMotds`.
    std::vector<MOTD> GetRelevantMOTDs() const;
    bool HasUnreadMOTDs() const;

private:
    void ParseAll(std::string_view text);
    static bool CheckRequirements(const MOTD& motd);

    std::vector<MOTD> allMotds;
};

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
