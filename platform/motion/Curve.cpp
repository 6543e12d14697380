#include "platform/motion/Curve.h"

namespace platform {

namespace {

using std::numbers::pi;

double OutBounce(double t) {
    constexpr double height = 7.5625, width = 2.75; // a bounce: four arcs, each a quarter as high as the one before
    const auto arc = [&](double middle, double top) {
        const double fromMiddle = t - middle / width;
        return height * fromMiddle * fromMiddle + top;
    };
    if (t < 1 / width) return arc(0, 0);
    if (t < 2 / width) return arc(1.5, .75);
    if (t < 2.5 / width) return arc(2.25, .9375);
    return arc(2.625, .984375);
}

/// Returns the "in" form of a family of eases. The "out" and "in-out" forms are derived from it.
double EaseIn(int family, double t) {
    constexpr double overshoot = 1.70158; // overshoots by 10 %
    switch (family) {
    case 0: return 1 - std::cos(t * pi / 2);
    case 1: return t * t;
    case 2: return t * t * t;
    case 3: return t * t * t * t;
    case 4: return t * t * t * t * t;
    case 5: return 1 - std::sqrt(std::max(0., 1 - t * t));
    case 6: return t * t * ((overshoot + 1) * t - overshoot);
    case 7: return t <= 0 || t >= 1 ? t : -std::exp2(10 * t - 10) * std::sin((t * 10 - 10.75) * 2 * pi / 3);
    default: return 1 - OutBounce(1 - t);
    }
}

constexpr std::array families = {"sine", "quad", "cubic", "quart", "quint", "circ", "back", "elastic", "bounce"};

} // namespace

std::optional<Ease> EaseNamed(std::string_view name) {
    if (name == "linear") return Ease::Linear;
    constexpr std::array forms = {"in-", "out-", "in-out-"};
    for (size_t family = 0; family < families.size(); ++family)
        for (size_t form = 0; form < forms.size(); ++form)
            if (name == std::string(forms[form]) + families[family]) return Ease(1 + family * forms.size() + form);
    return {};
}

double ApplyEase(Ease ease, double time) {
    const double t = std::clamp(time, 0., 1.);
    if (ease == Ease::Linear) return t;
    const int family = (int(ease) - 1) / 3;
    switch ((int(ease) - 1) % 3) {
    case 0: return EaseIn(family, t);
    case 1: return 1 - EaseIn(family, 1 - t);
    default: return t < .5 ? EaseIn(family, 2 * t) / 2 : 1 - EaseIn(family, 2 - 2 * t) / 2;
    }
}

struct Curve::Spline {
    std::vector<Key> keys;
    std::vector<double> slopes;
};

Curve::Curve(std::vector<Key> keys) {
    std::ranges::stable_sort(keys, {}, &Key::time);
    auto made = std::make_shared<Spline>(Spline{std::move(keys), {}});
    const auto& k = made->keys;
    const auto slope = [&](size_t i) {
        const double time = k[i + 1].time - k[i].time;
        return time > 0 ? (k[i + 1].value - k[i].value) / time : 0;
    };
    for (size_t i = 0; i < k.size(); ++i) {
        if (k.size() < 2)
            made->slopes.push_back(0);
        else if (i == 0 || i + 1 == k.size())
            made->slopes.push_back(slope(i == 0 ? 0 : i - 1));
        else { // the harmonic mean avoids overshoot between keys
            const double before = slope(i - 1), after = slope(i);
            made->slopes.push_back(before * after <= 0 ? 0 : 2 * before * after / (before + after));
        }
    }
    spline = std::move(made);
}

std::optional<std::vector<Curve::Key>> Curve::ParseKeys(std::string_view text) {
    std::vector<Key> keys;
    std::istringstream words{std::string(text)};
    for (std::string word; words >> word;) {
        Key key{};
        char colon = 0;
        std::istringstream pair(word);
        if (!(pair >> key.time >> colon >> key.value) || colon != ':' || pair.peek() != EOF) return {};
        keys.push_back(key);
    }
    if (keys.empty()) return {};
    std::ranges::stable_sort(keys, {}, &Key::time);
    return keys;
}

std::optional<Curve> Curve::Parse(std::string_view text) {
    if (const auto ease = EaseNamed(text)) return Curve(*ease);
    auto keys = ParseKeys(text);
    return keys ? std::optional(Curve(std::move(*keys))) : std::nullopt;
}

double Curve::At(double time) const {
    if (!spline) return ApplyEase(ease, time);
    const auto& keys = spline->keys;
    if (keys.empty()) return 0;
    const auto after = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (after == keys.begin()) return keys.front().value;
    if (after == keys.end()) return keys.back().value;
    const Key &a = *(after - 1), &b = *after;
    const size_t i = size_t(after - keys.begin()) - 1;
    const double span = b.time - a.time, t = (time - a.time) / span;
    const double t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * spline->slopes[i] +
           (3 * t2 - 2 * t3) * b.value + (t3 - t2) * span * spline->slopes[i + 1];
}

} // namespace platform
