#include "platform/motion/Move.h"

#include "platform/core/Random.h"
#include "platform/motion/TweenState.h"

namespace platform {

namespace {

/// Tweens one component of a vector, so that other tweens can move the rest at the same time.
template <class V> Tween MoveCoordinate(Node& node, V (Node::*get)() const, void (Node::*set)(V), float V::* coordinate,
                                        float to, const Timing& timing) {
    return TweenValue(
        node, [=, &node] { return (node.*get)().*coordinate; },
        [=, &node](float now) {
            V vector = (node.*get)();
            vector.*coordinate = now;
            (node.*set)(vector);
        },
        to, timing);
}

template <class V> Tween Move(Node& node, V (Node::*get)() const, void (Node::*set)(V), V to, const Timing& timing) {
    return TweenValue(node, [=, &node] { return (node.*get)(); }, [=, &node](V now) { (node.*set)(now); }, to, timing);
}

/// Rotates a node to `target`, or by `target` if `isRelative` is true. With `changesOnlyZ`, other tweens can change the
/// other angles at the same time.
class TurnMotion : public Motion {
public:
    TurnMotion(Node& node, Vec3 target, bool isRelative, bool changesOnlyZ = false)
        : node(node), target(target), isRelative(isRelative), changesOnlyZ(changesOnlyZ) {}
    void Begin() override {
        from = node.Rotation();
        const auto shorterAngle = [](float angle) { return std::remainder(angle, 360.f); };
        change = isRelative ? target
                            : Vec3{shorterAngle(target.x - from.x), shorterAngle(target.y - from.y),
                                   shorterAngle(target.z - from.z)};
    }
    void Apply(double progress, const Curve& ease) override {
        const Vec3 now = from + change * float(ease.At(progress));
        changesOnlyZ ? node.SetAngle(now.z) : node.SetRotation(now);
    }

private:
    Node& node;
    Vec3 target, from, change;
    bool isRelative, changesOnlyZ;
};

class PathMotion : public Motion {
public:
    PathMotion(Node& node, std::vector<Vec2> positions, Path::Shape shape)
        : node(node), positions(std::move(positions)), shape(shape) {}
    void Begin() override {
        positions.insert(positions.begin(), node.WorldPosition());
        path.emplace(positions, shape);
        positions.erase(positions.begin());
    }
    void Apply(double progress, const Curve& ease) override { node.SetWorldPosition(path->At(ease.At(progress))); }

private:
    Node& node;
    std::vector<Vec2> positions;
    Path::Shape shape;
    std::optional<Path> path;
};

/// Moves a value away from its start and back. `offsetAt` returns the offset from the start for a progress from 0 to 1.
template <class V> class SwingMotion : public Motion {
public:
    using OffsetFunction = std::function<V(double)>;
    SwingMotion(Node& node, V (Node::*get)() const, void (Node::*set)(V), OffsetFunction offsetAt)
        : node(node), get(get), set(set), offsetAt(std::move(offsetAt)) {}
    void Begin() override { from = (node.*get)(); }
    void Apply(double progress, const Curve&) override {
        (node.*set)(progress <= 0 || progress >= 1 ? from : from + offsetAt(progress));
    }

private:
    Node& node;
    V (Node::*get)() const;
    void (Node::*set)(V);
    OffsetFunction offsetAt;
    V from{};
};

template <class V>
Tween Punch(Node& node, V (Node::*get)() const, void (Node::*set)(V), V amount, Seconds length, const Swing& swing) {
    const int vibrations = std::max(1, swing.vibrations);
    const float elasticity = std::clamp(swing.elasticity, 0.f, 1.f);
    auto offsetAt = [=](double progress) {
        const double wave = std::sin(progress * vibrations * std::numbers::pi) * (1 - progress);
        return amount * float(wave < 0 ? wave * elasticity : wave);
    };
    return Tween(&node, std::make_unique<SwingMotion<V>>(node, get, set, offsetAt), {.length = length});
}

} // namespace

Tween MoveTo(Node& node, Vec2 to, Timing timing) {
    return Move(node, &Node::AnchoredPosition, &Node::SetAnchoredPosition, to, timing);
}
Tween MoveXTo(Node& node, float to, Timing timing) {
    return MoveCoordinate(node, &Node::AnchoredPosition, &Node::SetAnchoredPosition, &Vec2::x, to, timing);
}
Tween MoveYTo(Node& node, float to, Timing timing) {
    return MoveCoordinate(node, &Node::AnchoredPosition, &Node::SetAnchoredPosition, &Vec2::y, to, timing);
}
Tween MoveLocallyTo(Node& node, Vec3 to, Timing timing) {
    return Move(node, &Node::LocalPosition, &Node::SetLocalPosition, to, timing);
}
Tween MoveInWorldTo(Node& node, Vec3 to, Timing timing) {
    return Move(node, &Node::WorldPosition, &Node::SetWorldPosition, to, timing);
}
Tween MoveAlong(Node& node, std::vector<Vec2> positions, Timing timing, Path::Shape shape) {
    return Tween(&node, std::make_unique<PathMotion>(node, std::move(positions), shape), timing);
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
    return MoveCoordinate(node, &Node::Size, &Node::SetSize, &Vec2::x, to, timing);
}
Tween HeightTo(Node& node, float to, Timing timing) {
    return MoveCoordinate(node, &Node::Size, &Node::SetSize, &Vec2::y, to, timing);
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
    std::vector<Vec2> offsets(1); // offsets to visit in turn, from 0 back to 0
    for (int i = 1; i < std::max(2, vibrations); ++i) {
        const float angle = std::uniform_real_distribution(0.f, 2 * std::numbers::pi_v<float>)(CosmeticRandom());
        const float distance = fades ? strength * (1 - float(i) / float(vibrations)) : strength;
        offsets.push_back(Vec2{std::cos(angle), std::sin(angle)} * distance);
    }
    offsets.emplace_back();
    auto offsetAt = [offsets](double progress) {
        const double at = progress * double(offsets.size() - 1);
        const size_t i = std::min(size_t(at), offsets.size() - 2);
        return Mix(offsets[i], offsets[i + 1], at - double(i));
    };
    return Tween(
        &node, std::make_unique<SwingMotion<Vec2>>(node, &Node::AnchoredPosition, &Node::SetAnchoredPosition, offsetAt),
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
