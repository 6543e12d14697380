#pragma once

#include "platform/scene/Component.h"

namespace client {

class BaseDialog;
class ScreenView;

/// One run of a recurring event. Functions that return it must not change anything, since they are called in every
/// frame.
struct Run {
    std::int64_t id = 0; // 0 if there is no run
    bool isOver = false; // the run is still visible, but the player can no longer win or buy anything in it
    bool operator==(const Run&) const = default;
};
using FindRun = std::function<Run()>;
/// Returns the current day in the player's time zone as a run, for content that changes daily.
Run CurrentDay();

/// Calls `onChange` when the run that the page shows ends or is replaced by another one. The page must call ObserveRun
/// again each time it redraws the run.
void ObserveRun(platform::Component& page, FindRun find, std::function<void()> onChange);
/// Closes a screen that shows only one run of an event, once that run is over and nothing covers the screen.
void LeaveWhenRunEnds(ScreenView& screen, FindRun find);
/// Closes a dialog that shows only one run of an event, as soon as that run is over.
void LeaveWhenRunEnds(BaseDialog& dialog, FindRun find);
/// Closes a dialog as soon as `isOpen` returns false, for example because its offer has ended.
void CloseWhenOver(BaseDialog& dialog, std::function<bool()> isOpen);

/// Calls `draw` when a rewarded video becomes available or unavailable. While `isRightMoment` returns false, the call
/// is postponed.
void ObserveVideos(
    platform::Component& page, std::function<void()> draw, std::function<bool()> isRightMoment = [] { return true; });

} // namespace client
