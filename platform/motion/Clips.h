#pragma once

#include "platform/motion/Curve.h"
#include "platform/scene/Node.h"

#include <filesystem>
#include <map>

namespace platform {

/// The values of a node's property over the time of a clip.
struct ClipTrack {
    std::string node; ///< name or path below the AnimationPlayer's node; empty for that node itself
    void (*set)(Node& node, float value);
    std::vector<Curve::Key> keys;
    Ease ease = DefaultEase; ///< easing between two neighbouring keys

    float ValueAt(double time) const;
};

struct ClipEvent {
    double time;
    std::string text;
};

struct Clip {
    double length = 0;
    bool loops = false;
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events; // sorted by time
};

/// The clips of an AnimationPlayer:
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
/// Properties: opacity, x, y, scale, scaleX, scaleY, angle, tilt and flip (rotations about z, x and y), width, height,
/// fill, active.
struct ClipSet {
    std::string start; ///< name of the clip that plays when the AnimationPlayer is enabled; empty for none
    std::map<std::string, Clip, std::less<>> clips;

    static std::expected<ClipSet, std::string> Parse(const std::string& xml);
    /// Loads a file of clips, and caches it. `path` is relative to the assets and has no extension. If the file is
    /// missing or invalid, logs an error and returns an empty set.
    static std::shared_ptr<const ClipSet> Load(const std::string& path);
};

} // namespace platform
