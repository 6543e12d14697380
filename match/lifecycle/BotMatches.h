#pragma once

#include "match/lifecycle/MatchStarter.h"
#include "match/lifecycle/MatchTurns.h"
#include "ui/Reminders.h"

namespace client {

/// Computer opponents of the service. They turn up by themselves, and their moves, computed together with the player's,
/// are carried out here when their time has come, also after the game was closed meanwhile.
class BotMatches : public platform::Object {
public:
    BotMatches(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchStarter> starter,
               std::shared_ptr<MatchTurns> turns, std::shared_ptr<MatchBoards> boards)
        : service(std::move(service)), starter(std::move(starter)), turns(std::move(turns)), boards(std::move(boards)) {
    }

    platform::Signal<const Match&> OnBotMatchTurnStarted, OnBotMoveMade, OnBotChatPosted;

    /// Plays the moves that are due and says what was to be said.
    platform::Errand<int> AdvanceBotGames();
    /// Sees to it that somebody comes now and then, and begins with those whose time has come.
    platform::Errand<int> ScheduleAndActivateBotGames();
    /// While the game is closed the device tells what they do.
    void RemindOfTurns(const ScheduleReminder& schedule) const;
    void RemindOfMessages(const ScheduleReminder& schedule) const;
    void RemindOfInvitations(const ScheduleReminder& schedule) const;
    /// Somebody wants to play at once.
    platform::Errand<bool> CreateInstantBotMatch();
    MatchStarter::Result ActivateBotMatch(ScheduledBotMatch scheduled);

    // --- The lessons' opponents wait until they are called.
    /// Makes sure that so many wait. Whether one had to be asked for.
    platform::Errand<bool> ScheduleBotMatchIfRequired(int count);
    /// The first is 0.
    MatchStarter::Result ActivateWaitingBotMatch(size_t which);

private:
    platform::Errand<bool> AdvanceBotGame(Match match);
    /// Who sat down only after the player had moved has no move yet.
    platform::Errand<bool> AnswerAtLast(Match match);
    platform::Errand<void> PostBotChat(Match match);
    std::vector<int> ChooseDelays() const;

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchStarter> starter;
    std::shared_ptr<MatchTurns> turns;
    std::shared_ptr<MatchBoards> boards;
    std::map<std::string, std::int64_t> retryTimes;            ///< of moves that did not arrive, by match
    std::set<std::pair<std::string, int>> announced, answered; ///< turns that he has begun; lines that were posted
    bool isPanicked = false, isTickingBotGames = false, isSchedulingBotGames = false;
};

} // namespace client
