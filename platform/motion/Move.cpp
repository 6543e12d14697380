#include "platform/motion/Move.h"

#include "platform/core/Random.h"
#include "platform/motion/TweenState.h"

namespace platform {

namespace {

/// Tweens one component of a vector, so that other tweens can move the rest at the same time.
template <class V> Tween MovePart(Node& node, V (Node::*get)() const, void (Node::*set)(V), float V::* part, float to,
                                  const Timing& timing) {
    return TweenValue(
        node, [=, &node] { return (node.*get)().*part; },
        [=, &node](float now) {
            V whole = (node.*get)();
            whole.*part = now;
            (node.*set)(whole);
        },
        to, timing);
}

template <class V> Tween Move(Node& node, V (Node::*get)() const, void (Node::*set)(V), V to, const Timing& timing) {
    return TweenValue(node, [=, &node] { return (node.*get)(); }, [=, &node](V now) { (node.*set)(now); }, to, timing);
}

/// Rotates to `target`, or by `target` if relative. A flat turn changes only the angle about the z axis, so that other
/// tweens can change the other angles at the same time.
class TurnMotion : public Motion {
public:
    TurnMotion(Node& node, Vec3 target, bool isRelative, bool isFlat = false)
        : node(node), target(target), isRelative(isRelative), isFlat(isFlat) {}
    void Begin() override {
        from = node.Rotation();
        const auto shorter = [](float angle) { return std::remainder(angle, 360.f); };
        change = isRelative ? target
                            : Vec3{shorter(target.x - from.x), shorter(target.y - from.y), shorter(target.z - from.z)};
    }
    void Apply(double share, const Curve& ease) override {
        const Vec3 now = from + change * float(ease.At(share));
        isFlat ? node.SetAngle(now.z) : node.SetRotation(now);
    }

private:
    Node& node;
    Vec3 target, from, change;
    bool isRelative, isFlat;
};

class PathMotion : public Motion {
public:
    PathMotion(Node& node, std::vector<Vec2> places, Path::Shape shape)
        : node(node), places(std::move(places)), shape(shape) {}
    void Begin() override {
        places.insert(places.begin(), node.WorldPosition());
        path.emplace(places, shape);
        places.erase(places.begin());
    }
    void Apply(double share, const Curve& ease) override { node.SetWorldPosition(path->At(ease.At(share))); }

private:
    Node& node;
    std::vector<Vec2> places;
    Path::Shape shape;
    std::optional<Path> path;
};

/// Moves a value away from its start and back. A function returns the offset from the start for each share of the time.
template <class V> class SwingMotion : public Motion {
public:
    using Away = std::function<V(double)>;
    SwingMotion(Node& node, V (Node::*get)() const, void (Node::*set)(V), Away away)
        : node(node), get(get), set(set), away(std::move(away)) {}
    void Begin() override { from = (node.*get)(); }
    void Apply(double share, const Curve&) override {
        (node.*set)(share <= 0 || share >= 1 ? from : from + away(share));
    }

private:
    Node& node;
    V (Node::*get)() const;
    void (Node::*set)(V);
    Away away;
    V from{};
};

template <class V>
Tween Punch(Node& node, V (Node::*get)() const, void (Node::*set)(V), V amount, Seconds length, const Swing& swing) {
    const int vibrations = std::max(1, swing.vibrations);
    const float elasticity = std::clamp(swing.elasticity, 0.f, 1.f);
    auto away = [=](double share) {
        const double wave = std::sin(share * vibrations * std::numbers::pi) * (1 - share);
        return amount * float(wave < 0 ? wave * elasticity : wave);
    };
    return Tween(&node, std::make_unique<SwingMotion<V>>(node, get, set, away), {.length = length});
}

} // namespace

Tween MoveTo(Node& node, Vec2 to, Timing timing) {
    return Move(node, &Node::AnchoredPosition, &Node::SetAnchoredPosition, to, timing);
}
Tween MoveXTo(Node& node, float to, Timing timing) {
    return MovePart(node, &Node::AnchoredPosition, &Node::SetAnchoredPosition, &Vec2::x, to, timing);
}
Tween MoveYTo(Node& node, float to, Timing timing) {
    return MovePart(node, &Node::AnchoredPosition, &Node::SetAnchoredPosition, &Vec2::y, to, timing);
}
Tween MoveLocallyTo(Node& node, Vec3 to, Timing timing) {
    return Move(node, &Node::LocalPosition, &Node::SetLocalPosition, to, timing);
}
Tween MoveInWorldTo(Node& node, Vec3 to, Timing timing) {
    return Move(node, &Node::WorldPosition, &Node::SetWorldPosition, to, timing);
}
Tween MoveAlong(Node& node, std::vector<Vec2> places, Timing timing, Path::Shape shape) {
    return Tween(&node, std::make_unique<PathMotion>(node, std::move(places), shape), timing);
}

Tween ScaleTo(Node& node, Vec3 to, Timing timing) { return Move(node, &Node::Scale, &Node::SetScale, to, timing); }
Tween ScaleTo(Node& node, float to, Timing timing) { return ScaleTo(node, Vec3{to, to, to}, timing); }
Tween RotateTo(Node& node, Vec3 to, Timing timing) {
    return Tween(&node, std::make_unique<TurnMotion>(node, to, false), timing);
}
Tween RotateTo(Node& node, float angle, Timing timing) {
    return Tween(&node, std::make_unique<TurnMotion>(node, Vec3{0, 0, angle}, false, true), timing);
}
Tween RotateBy(Node& node, float degrees, Timing timing) {
    return Tween(&node, std::make_unique<TurnMotion>(node, Vec3{0, 0, degrees}, true, true), timing);
}
Tween WidthTo(Node& node, float to, Timing timing) {
    return MovePart(node, &Node::Size, &Node::SetSize, &Vec2::x, to, timing);
}
Tween HeightTo(Node& node, float to, Timing timing) {
    return MovePart(node, &Node::Size, &Node::SetSize, &Vec2::y, to, timing);
}

Tween FadeTo(OpacityGroup& group, float to, Timing timing) {
    return TweenValue(
        group, [&group] { return group.opacity; }, [&group](float now) { group.opacity = now; }, to, timing);
}

Tween FadeTo(Graphic& graphic, float to, Timing timing) {
    return TweenValue(
        graphic, [&graphic] { return graphic.Opacity(); }, [&graphic](float now) { graphic.SetOpacity(now); }, to,
        timing);
}
Tween FillTo(Image& image, float to, Timing timing) {
    return TweenValue(
        image, [&image] { return image.fillAmount; }, [&image](float now) { image.fillAmount = now; }, to, timing);
}

Tween PunchScale(Node& node, Vec3 amount, Seconds length, Swing swing) {
    return Punch(node, &Node::Scale, &Node::SetScale, amount, length, swing);
}
Tween PunchAngle(Node& node, float degrees, Seconds length, Swing swing) {
    return Punch(node, &Node::Angle, &Node::SetAngle, degrees, length, swing);
}
Tween PunchPosition(Node& node, Vec2 amount, Seconds length, Swing swing) {
    return Punch(node, &Node::AnchoredPosition, &Node::SetAnchoredPosition, amount, length, swing);
}

Tween Shake(Node& node, float strength, Seconds length, int vibrations, bool fades) {
    std::vector<Vec2> places(1); // offsets to visit in turn, from 0 back to 0
    for (int i = 1; i < std::max(2, vibrations); ++i) {
        const float angle = std::uniform_real_distribution(0.f, 2 * std::numbers::pi_v<float>)(CosmeticRandom());
        const float distance = fades ? strength * (1 - float(i) / float(vibrations)) : strength;
        places.push_back(Vec2{std::cos(angle), std::sin(angle)} * distance);
    }
    places.emplace_back();
    auto away = [places](double share) {
        const double at = share * double(places.size() - 1);
        const size_t i = std::min(size_t(at), places.size() - 2);
        return Mix(places[i], places[i + 1], at - double(i));
    };
    return Tween(&node,
                 std::make_unique<SwingMotion<Vec2>>(node, &Node::AnchoredPosition, &Node::SetAnchoredPosition, away),
                 {.length = length});
}

void StopTweensWithin(const Node& node) {
    StopTweensWhere([&](const Object& target) {
        const auto* component = dynamic_cast<const Component*>(&target);
        const auto* at = component ? component->node.Get() : dynamic_cast<const Node*>(&target);
        return at && at->IsWithin(node);
    });
}

} // namespace platform
