#pragma once

#include "lobby/motd/MOTD.h"
#include "state/Commands.h"
#include "ui/Features.h"

namespace game {

PlayerCommand CreateMarkMOTDSeenCommand(std::int64_t motdId);
/// Gives the rewards, once for each message.
PlayerCommand CreateMarkMOTDRewardedCommand(std::int64_t motdId, const std::vector<Grant>& rewards);

} // namespace game

namespace client {

/// All messages of the day, the newest first.
class MOTDManager : public platform::Object {
public:
    /// Takes over the messages that the service told when the game started.
    void Init();
    /// Takes over the messages of the campaigns that the service runs.
    platform::Task<void> OnSessionStart(bool isNewDay);
    /// Adds a message, from an event. SortMOTDs follows once all are there.
    void AddMOTD(MOTD motd);
    void SortMOTDs();

    static bool IsReadable(const MOTD& motd);
    bool HasRelevantMOTDs() const { return std::ranges::any_of(allMotds, &IsReadable); }
    /// The messages that the player may read now.
    std::vector<MOTD> GetRelevantMOTDs() const;
    /// Whether one for which the dialog has room tells him something new: its time may begin, or he may come far enough
    /// for it, while he plays.
    bool HasUnreadMOTDs() const;

private:
    void ParseAll(std::string_view text);
    static bool CheckRequirements(const MOTD& motd);

    std::vector<MOTD> allMotds;
};

/// A dot on the button that leads to them, as on some days something else opens first.
class UnreadMessagesMark : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();

    platform::Ref<platform::Node> Dot;
};

void RegisterMOTD(Features& features);

} // namespace client
