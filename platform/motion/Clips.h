#pragma once

#include "platform/motion/Curve.h"
#include "platform/scene/Node.h"

#include <filesystem>
#include <map>

namespace platform {

/// One property of one node over the time of a clip.
struct ClipTrack {
    std::string node; ///< a name or path below the player's node; empty for that node itself
    void (*set)(Node& node, float value);
    std::vector<Curve::Key> keys;
    Ease ease = DefaultEase; ///< from key to key

    float At(double time) const;
};

struct ClipEvent {
    double at;
    std::string text;
};

struct Clip {
    double length = 0;
    bool loops = false;
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events; // by time
};

/// What one AnimationPlayer can play:
///
///     <clips start="idle">
///       <clip name="show" length=".35">
///         <track of="content.opacity" keys="0:0 .25:1"/>
///         <track of="content.scale" keys="0:.6 .35:1" ease="out-back"/>
///         <event at=".35" text="OnShowComplete"/>
///       </clip>
///       <clip name="idle" length="2" loop=""> ... </clip>
///     </clips>
///
/// Properties: opacity, x, y, scale, scaleX, scaleY, angle, tilt, flip (turned about x and y), width, height, fill,
/// active.
struct ClipSet {
    std::string start; ///< played whenever the player is switched on; may be empty
    std::map<std::string, Clip, std::less<>> clips;

    static std::expected<ClipSet, std::string> Parse(const std::string& xml);
    /// By path below the assets, without ending; read once. Empty, and an error in the log, when it is missing or
    /// broken.
    static std::shared_ptr<const ClipSet> Load(const std::string& path);
};

} // namespace platform
