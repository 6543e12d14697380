#include "platform/motion/Clips.h"

#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/draw/Image.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Canvas.h"

namespace platform {

namespace {

const Log clipsLog("platform.ClipSet");

struct Property {
    std::string_view name;
    void (*set)(Node& node, float value);
};

constexpr Property properties[] = {
    {"opacity", [](Node& node, float value) { node.GetOrAdd<OpacityGroup>().opacity = value; }},
    {"x", [](Node& node, float value) { node.SetAnchoredPosition({value, node.AnchoredPosition().y}); }},
    {"y", [](Node& node, float value) { node.SetAnchoredPosition({node.AnchoredPosition().x, value}); }},
    {"scale", [](Node& node, float value) { node.SetScale(value); }},
    {"scaleX", [](Node& node, float value) { node.SetScale({value, node.Scale().y, node.Scale().z}); }},
    {"scaleY", [](Node& node, float value) { node.SetScale({node.Scale().x, value, node.Scale().z}); }},
    {"angle", [](Node& node, float value) { node.SetAngle(value); }},
    {"tilt", [](Node& node, float value) { node.SetRotation({value, node.Rotation().y, node.Rotation().z}); }},
    {"flip", [](Node& node, float value) { node.SetRotation({node.Rotation().x, value, node.Rotation().z}); }},
    {"width", [](Node& node, float value) { node.SetSize({value, node.Size().y}); }},
    {"height", [](Node& node, float value) { node.SetSize({node.Size().x, value}); }},
    {"fill",
     [](Node& node, float value) {
         if (auto* image = node.Get<Image>()) image->fillAmount = value;
     }},
    {"active", [](Node& node, float value) { node.SetActive(value >= .5f); }},
};

std::expected<ClipTrack, std::string> ReadTrack(const pugi::xml_node& element) {
    const std::string_view of = element.attribute("of").value();
    const auto dot = of.rfind('.');
    const std::string_view name = dot == of.npos ? of : of.substr(dot + 1);
    const auto* property = std::ranges::find(properties, name, &Property::name);
    if (property == std::end(properties)) return std::unexpected(fmt::format("no property '{}'", of));

    ClipTrack track{std::string(dot == of.npos ? "" : of.substr(0, dot)), property->set, {}};
    auto keys = Curve::ParseKeys(element.attribute("keys").value());
    if (!keys) return std::unexpected(fmt::format("'{}' has no valid list of time:value", of));
    track.keys = std::move(*keys);
    if (const auto ease = element.attribute("ease")) {
        const auto named = EaseNamed(ease.value());
        if (!named) return std::unexpected(fmt::format("no ease '{}'", ease.value()));
        track.ease = *named;
    }
    return track;
}

} // namespace

float ClipTrack::ValueAt(double time) const {
    const auto after = std::ranges::upper_bound(keys, time, {}, &Curve::Key::time);
    if (after == keys.begin()) return float(keys.front().value);
    if (after == keys.end()) return float(keys.back().value);
    const auto before = after - 1;
    const double share = ApplyEase(ease, (time - before->time) / (after->time - before->time));
    return float(before->value + (after->value - before->value) * share);
}

std::expected<ClipSet, std::string> ClipSet::Parse(const std::string& xml) {
    pugi::xml_document document;
    if (const auto result = document.load_string(xml.c_str()); !result)
        return std::unexpected(fmt::format("line {}: {}", LineNumberAt(xml, result.offset), result.description()));
    const auto root = document.child("clips");
    ClipSet set{root.attribute("start").value(), {}};
    for (const auto& element : root.children("clip")) {
        Clip clip{element.attribute("length").as_double(), bool(element.attribute("loop")), {}, {}};
        const std::string name = element.attribute("name").value();
        for (const auto& child : element.children("track")) {
            auto track = ReadTrack(child);
            if (!track)
                return std::unexpected(fmt::format("line {}: clip '{}': {}", LineNumberAt(xml, child.offset_debug()),
                                                   name, track.error()));
            clip.tracks.push_back(std::move(*track));
        }
        for (const auto& event : element.children("event"))
            clip.events.push_back({event.attribute("at").as_double(clip.length), event.attribute("text").value()});
        std::ranges::stable_sort(clip.events, {}, &ClipEvent::time);
        set.clips.emplace(name, std::move(clip));
    }
    return set;
}

std::shared_ptr<const ClipSet> ClipSet::Load(const std::string& path) {
    static std::unordered_map<std::string, std::shared_ptr<const ClipSet>> loaded;
    const auto file = Assets::Get().Find(path, {".xml"});
    auto& set = loaded[file ? file->string() : path];
    if (set) return set;
    const auto text = file ? ReadFile(*file) : std::unexpected("no such file");
    auto read = text ? Parse(*text) : std::unexpected(text.error());
    if (!read) clipsLog.Error("No clips in {}: {}", path, read.error());
    return set = std::make_shared<ClipSet>(read ? std::move(*read) : ClipSet());
}

} // namespace platform
