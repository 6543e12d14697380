#pragma once

#include "match/lifecycle/MatchStarter.h"
#include "match/lifecycle/MatchTurns.h"
#include "ui/Reminders.h"

namespace client {

/// Plays the moves of the service's bots when they are due.
class BotMatches : public platform::Object {
public:
    BotMatches(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchStarter> starter,
               std::shared_ptr<MatchTurns> turns, std::shared_ptr<MatchBoards> boards)
        : service(std::move(service)), starter(std::move(starter)), turns(std::move(turns)), boards(std::move(boards)) {
    }

    platform::Signal<const Match&> OnBotMatchTurnStarted, OnBotMoveMade, OnBotChatPosted;

    /// Sends the bots' moves and chat messages that are due. Returns the number of moves that were due, even if sending
    /// failed.
    platform::DetachedTask<int> AdvanceBotGames();
    /// Schedules matches with bots, and begins those that are due. Returns the number of newly scheduled matches.
    platform::DetachedTask<int> ScheduleAndActivateBotGames();
    /// These three functions schedule local notifications for the turns, messages and invitations that bots send while
    /// the game is closed.
    void ScheduleTurnReminders(const ScheduleReminder& schedule) const;
    void ScheduleMessageReminders(const ScheduleReminder& schedule) const;
    void ScheduleInvitationReminders(const ScheduleReminder& schedule) const;
    /// Begins a match with a bot immediately. Returns false if the service fails.
    platform::DetachedTask<bool> CreateInstantBotMatch();
    MatchStarter::Result ActivateBotMatch(ScheduledBotMatch scheduled);

    // --- Bots for the tutorial. Their matches do not begin by themselves: the tutorial starts them.
    /// If fewer than `count` bots are waiting, requests another one from the service. Returns whether it was requested.
    platform::DetachedTask<bool> ScheduleBotMatchIfRequired(int count);
    /// Begins the match with one of the waiting bots. `index` is the bot's position among them, counted from 0.
    MatchStarter::Result ActivateWaitingBotMatch(size_t index);

private:
    platform::DetachedTask<bool> AdvanceBotGame(Match match);
    /// Computes the bot's turn and plays it. Used if the bot has joined only after the player's turn. Otherwise, the
    /// bot's turn is computed in advance and sent together with the player's turn.
    platform::DetachedTask<bool> PlayMissingReply(Match match);
    platform::DetachedTask<void> PostBotChat(Match match);
    std::vector<int> ChooseInvitationDelays() const;

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchStarter> starter;
    std::shared_ptr<MatchTurns> turns;
    std::shared_ptr<MatchBoards> boards;
    std::map<std::string, std::int64_t> retryTimes; ///< when to resend a bot's move that could not be sent, by match id
    /// The bots' turns whose start was signalled, and those whose chat message was sent; by match id and turn count.
    std::set<std::pair<std::string, int>> announcedTurns, postedChats;
    bool hasActivationFailed = false, isTickingBotGames = false, isSchedulingBotGames = false;
};

} // namespace client
