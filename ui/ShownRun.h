#pragma once

#include "platform/scene/Component.h"

namespace client {

class BaseDialog;
class ScreenView;

/// One run of what comes again and again: a season, a weekend's event, a race, a day. Each mode names the player's
/// present one in one function, which is asked in every frame and so only reads.
struct Run {
    std::int64_t id = 0; // 0 for none
    bool isOver = false; // it can be looked at, but nothing in it can be won or bought any more
    bool operator==(const Run&) const = default;
};
using FindRun = std::function<Run()>;
/// The player's day, for what there is anew on each.
Run CurrentDay();

/// Said by each page, dialog or card that shows a run, whenever it draws itself:
///
///     void RaceModeDialog::Setup() {
///         ShowRun(*this, &RaceModeManager::CurrentRun, [this] { Setup(); });
///
/// `then` is called once that run is over or another one has taken its place, whatever the reason: midnight, a season's
/// end, a day away, the service gone or back. That is before the next touch, so nothing is bought, counted or claimed
/// for the old one. A page that is out of sight hears of it when it comes back.
void ShowRun(platform::Component& page, FindRun find, std::function<void()> then);
/// For a screen that has nothing to say without its run: it goes back as soon as nothing lies on it.
void ShowRunOrLeave(ScreenView& screen, FindRun find);
/// For a dialog that has nothing to say without its run: it closes.
void ShowRunOrLeave(BaseDialog& dialog, FindRun find);

/// Said by each page that offers something for a video, whenever it draws that: `draw` is called once there is a video
/// where there was none, or none any more. After each video the next one takes some seconds to come.
void FollowVideos(
    platform::Component& page, std::function<void()> draw, std::function<bool()> isRightMoment = [] { return true; });

} // namespace client
