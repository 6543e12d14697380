#pragma once

#include "match/board/TurnPace.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// An animated label with earned points. It rises where the points were earned, and then flies to the score.
class EndTurnScoreFlyup : public platform::Component {
public:
    enum ScoreType { Letter, Word, Multiplier, Bonus, PerfectTurn, Summary };
    struct Points {
        ScoreType Type = Letter;
        int Score = 0;
        float Mult = 0; // for a multiplier: its factor, which is shown before the points
        platform::Seconds StartDelay{0};
    };

    /// Creates a label at `place`, in world coordinates.
    static EndTurnScoreFlyup& Create(platform::Node& layer, platform::Vec3 place, TurnPace& pace);
    /// Shows the points, then flies the label to the marker. Points of the type `Summary` stay in their place.
    platform::Task<void> Play(Points points, platform::Ref<platform::Node> marker);
    /// Flies the label to the marker in a curve. The vertical movement starts slowly if `easeYIn` is true, otherwise
    /// the horizontal one does.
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
