#pragma once

#include "backend/Blobs.h"

namespace backend {

/// Ends the caller's expired matches. Also records when the client first receives a result that is at least two days
/// old. Such a result stays listed for 60 days from that time.
void ExpireMatches(const Call& call);
/// Returns the caller's match data: formats, own state, and open and recently finished matches.
json::object DescribeMatches(const Call& call);
/// Returns the blob that holds a match's board. With `isWriting`, returns none if the player may not change the board
/// now.
std::optional<Blob> FindBoardBlob(ServiceContext& context, const Blob& signedBlob, bool isWriting);
/// Sends some of the reminders that are due. Returns whether there were any.
bool SendReminders(ServiceContext& context);
/// Hides the match from the player, but remembers a human opponent for rematches.
void HideMatch(Database& data, Id match, Id player);
/// Cleans up the next few finished matches after the id `afterId`. Hides results that were listed long enough. If no
/// player's list contains a match any more, deletes its board and, after 60 days, the match itself. Returns the last id
/// checked, for the next call; 0 if there were no more matches.
Id ClearOldMatches(ServiceContext& context, Id afterId);

void AddMatchActions(Actions& actions);

} // namespace backend
