#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
};

inline constexpr Ease DefaultEase = Ease::OutQuad;

/// Returns the progress of an animation, given the elapsed share of its duration. Both run from 0 to 1, but some eases
/// overshoot in between.
double ApplyEase(Ease ease, double time);
/// Finds an ease by its name, such as "linear", "out-back" or "in-out-sine".
std::optional<Ease> EaseNamed(std::string_view name);

/// An easing function: either a predefined ease, or a curve through keys. Cheap to copy.
class Curve {
public:
    struct Key {
        double time, value;
    };

    Curve(Ease ease = DefaultEase) : ease(ease) {}
    /// Creates a smooth curve through the keys. It never overshoots them, and is constant before the first and after
    /// the last.
    explicit Curve(std::vector<Key> keys);
    /// Parses an ease such as "out-back", or keys such as "0:0 .6:1.1 1:1".
    static std::optional<Curve> Parse(std::string_view text);
    /// Parses keys, each as time:value, such as "0:0 .6:1.1 1:1". Sorts them by time.
    static std::optional<std::vector<Key>> ParseKeys(std::string_view text);

    double At(double time) const;

private:
    struct Spline;
    Ease ease = DefaultEase;
    std::shared_ptr<const Spline> spline;
};

} // namespace platform
