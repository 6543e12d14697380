#pragma once

#include "platform/scene/Component.h"

namespace client {

class BaseDialog;
class ScreenView;

/// One run of a recurring event: a season, a weekend, a race, a day. Each mode has a function that returns the player's
/// current run. It is called in every frame, so it must not change anything.
struct Run {
    std::int64_t id = 0; // 0 for none
    bool isOver = false; // still visible, but nothing in it can be won or bought any more
    bool operator==(const Run&) const = default;
};
using FindRun = std::function<Run()>;
/// Returns the player's current day, for daily content.
Run CurrentDay();

/// Call it from each page, dialog or card that shows a run, whenever it draws itself:
///
///     void RaceModeDialog::Setup() {
///         ObserveRun(*this, &RaceModeManager::CurrentRun, [this] { Setup(); });
///
/// `onChange` is called when the run is over or replaced, for any reason: midnight, the end of a season, a lost or
/// restored connection. It is called before the next touch is handled, so that nothing is bought, counted or claimed
/// for the old run. A hidden page is called when it is visible again.
void ObserveRun(platform::Component& page, FindRun find, std::function<void()> onChange);
/// For a screen that is empty without its run: it goes back when the run is over and no dialog covers it.
void LeaveWhenRunEnds(ScreenView& screen, FindRun find);
/// For a dialog that is empty without its run: it closes when the run is over.
void LeaveWhenRunEnds(BaseDialog& dialog, FindRun find);

/// Call it from each page that offers something for a video, whenever it draws the offer. `draw` is called when a video
/// becomes available or unavailable. After each video the next one takes some seconds to load.
void ObserveVideos(
    platform::Component& page, std::function<void()> draw, std::function<bool()> isRightMoment = [] { return true; });

} // namespace client
