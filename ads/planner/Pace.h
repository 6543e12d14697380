#pragma once

#include "platform/core/Time.h"

namespace client {

/// What comes to the player unasked, whoever brings it. One pace holds for all: the `ad_tuning` of each kind's record
/// (`data/templates/pace`) says from which turn on there is room for it, how long it waits after the last of its kind
/// and after anything else; each "no" in a row doubles that.
enum class Unasked {
    Due,      // his already, or the way that he goes: invitations, lessons. Never waits
    News,     // something has opened or begun
    Question, // may we write to you, how many stars, another match?
    Offer,    // for money or a video; ads as well
    Help,     // an offer in the middle of his turn
    Reward,   // what he has earned by the way: it gathers, and opens with the start of a day at the latest
    Tip,      // what something on the board is for; one in an evening, and none in the first
};

/// Whether there is room for one now. What finds none comes by itself on a later occasion.
bool HasRoomFor(Unasked kind);
/// It has come, so that the next one waits. `wasTaken`: he did what he was asked to.
void NoteUnasked(Unasked kind, bool wasTaken = true);

/// Whether something came to him by itself within the last minute.
bool HasJustMetSomething();

/// How many marks at home may say at once that something is new there: one on a newcomer's first day, and one more on
/// each further day that he comes. What has just opened by itself takes the place of one. See `NewsMark`.
int RoomForNews();

/// Events that begin on one day are told once: the first opens its dialog by itself, the others have a dot where they
/// are found and tell of themselves when the player opens them.
bool HasRoomForEvent();
void NoteEvent();
/// What began days ago is not told any more: he finds it in its place.
bool IsStillNews(platform::Time began);

} // namespace client
