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
        float Mult = 0; // told first, by those of a multiplier
        platform::Seconds StartDelay{0};
    };

    /// Over a place of the world.
    static EndTurnScoreFlyup& Create(platform::Node& layer, platform::Vec3 place, TurnPace& pace);
    /// Ends when it has landed on the marker, and is gone then. A summary stays where it is.
    platform::Task<void> Play(Points points, platform::Ref<platform::Node> marker);
    /// On a bow: one axis begins slowly.
    platform::Task<void> PlayMoveToMarker(platform::Ref<platform::Node> marker, bool easeYIn);

    static void Describe(platform::Description& d);

private:
    platform::Task<void> PlayTextFloatUp(bool withShine);
    platform::Task<void> PlayTextFloatIn();
    platform::Task<void> TurnIntoPoints(std::string text);

    platform::Ref<TurnPace> pace;
    platform::Ref<platform::OpacityGroup> container;
    platform::Ref<platform::Text> scoreLabel, scoreShineLabel;
};

} // namespace client
