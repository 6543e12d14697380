#pragma once

#include "backend/Blobs.h"

namespace backend {

/// Ends those of the caller's matches whose time has run out, and notes when he first hears how one has ended.
void ExpireMatches(const Call& call);
/// Nobody waits for ever: where no person has come to the caller's match for a while, a computer does.
void EndWaiting(const Call& call);
/// All that the caller has to know of matches: their kinds, his own part, his open and lately finished ones.
json::object DescribeMatches(const Call& call);
/// Where the bytes of a match's board lie; none for somebody who may not write them now.
std::optional<Blob> FindBoard(World& world, const Blob& named, bool isWriting);
/// Sends some of the reminders that are due. Whether there were any.
bool SendReminders(World& world);
/// The player does not see this match any more; whom he has met there stays known.
void PutAway(Database& data, Id match, Id player);
/// Looks at some matches behind this one and puts away what is over. Of those that nobody sees any more it keeps how
/// they ended, for 60 days.
/// The last one that it looked at, or 0 behind the end.
Id ClearOldMatches(World& world, Id after);

void AddMatchActions(Actions& actions);
void AddPairingActions(Actions& actions);
void AddTurnActions(Actions& actions);
void AddParticipantActions(Actions& actions);

} // namespace backend
