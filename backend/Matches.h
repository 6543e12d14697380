#pragma once

#include "backend/Blobs.h"

namespace backend {

/// Also records when the client first receives a result that is at least two days old.
void ExpireMatches(const Call& call);
json::object DescribeMatches(const Call& call);
/// Returns the blob that holds a match's board. With `isWriting`, returns none if the player may not change the board
/// now.
std::optional<Blob> FindBoardBlob(ServiceContext& context, const Blob& signedBlob, bool isWriting);
/// Sends some of the reminders that are due. Returns whether there were any.
bool SendReminders(ServiceContext& context);
/// Hides the match from the player, but remembers a human opponent for rematches.
void HideMatch(Database& data, Id match, Id player);
/// Checks the next few finished matches after the id `afterId`. Returns the last id checked; 0 if there were no more.
Id ClearOldMatches(ServiceContext& context, Id afterId);

void AddMatchActions(Actions& actions);

} // namespace backend
