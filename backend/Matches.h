#pragma once

#include "backend/Blobs.h"

namespace backend {

/// Ends the player's expired matches, at most 300 per call. Also records when results that are at least two days old
/// are first sent to the client, since they are removed from the list a certain time after that.
void ExpireMatches(const Call& call);
json::object DescribeMatches(const Call& call);
/// Returns the blob that holds a match's board. With `isWriting`, returns none if the player may not change the board
/// now.
std::optional<Blob> FindBoardBlob(ServiceContext& context, const Blob& signedBlob, bool isWriting);
/// Sends the due reminders of up to ten matches. Returns false if no reminder was due.
bool SendReminders(ServiceContext& context);
/// Hides the match from the player. A human opponent stays in the player's list of recent opponents.
void HideMatch(Database& data, Id match, Id player);
/// Hides and deletes old finished matches. Each call checks only a few matches, beginning after the id `afterId`.
/// Returns the last id checked; 0 if there are no more matches.
Id ClearOldMatches(ServiceContext& context, Id afterId);

void AddMatchActions(Actions& actions);

} // namespace backend
