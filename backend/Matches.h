#pragma once

#include "backend/Blobs.h"

namespace backend {

/// Ends the caller's expired matches. Records when the caller first gets a result that is at least two days old.
void ExpireMatches(const Call& call);
/// The caller's match data: formats, own state, and open and recently finished matches.
json::object DescribeMatches(const Call& call);
/// The blob that holds a match's board; none if the player may not write it now.
std::optional<Blob> FindBoardBlob(ServiceContext& context, const Blob& requested, bool isWriting);
/// Sends some of the reminders that are due. Returns whether there were any.
bool SendReminders(ServiceContext& context);
/// Hides the match from the player, but remembers a human opponent for rematches.
void HideMatch(Database& data, Id match, Id player);
/// Checks some matches after this id. Hides old results, deletes boards that no player sees any more, and 60 days after
/// the end the match itself. Returns the last id checked, or 0 at the end.
Id ClearOldMatches(ServiceContext& context, Id afterId);

void AddMatchActions(Actions& actions);

} // namespace backend
