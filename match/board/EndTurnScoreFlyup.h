#pragma once

#include "match/board/TurnPace.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Points that rise from where they were earned and fly to where they are counted.
class EndTurnScoreFlyup : public platform::Component {
public:
    enum ScoreType { Letter, Word, Multiplier, Bonus, PerfectTurn, Summary };
    struct Points {
        ScoreType Type = Letter;
        int Score = 0;
        float Mult = 0; // multiplier, shown before its points
        platform::Seconds StartDelay{0};
    };

    /// Creates a label at `place`, in world coordinates.
    static EndTurnScoreFlyup& Create(platform::Node& layer, platform::Vec3 place, TurnPace& pace);
    /// Flies to the marker and is destroyed there. A summary stays where it is.
    platform::Task<void> Play(Points points, platform::Ref<platform::Node> marker);
    /// Flies in a curve: the y axis starts slowly if `easeYIn`, else the x axis.
    platform::Task<void> PlayMoveToMarker(platform::Ref<platform::Node> marker, bool easeYIn);

    static void Describe(platform::Description& d);

private:
    platform::Task<void> PlayTextFloatUp(bool withShine);
    platform::Task<void> PlayTextFloatIn();
    platform::Task<void> ReplaceFactorWithPoints(std::string text);

    platform::Ref<TurnPace> pace;
    platform::Ref<platform::OpacityGroup> container;
    platform::Ref<platform::Text> scoreLabel, scoreShineLabel;
};

} // namespace client
