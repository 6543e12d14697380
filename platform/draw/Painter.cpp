#include "platform/draw/Painter.h"

#include "platform/draw/Passage.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

namespace platform {
namespace {

constexpr float invisible = 1.f / 512;

struct LastPicture {
    int width = 0;
};

/// 1 for what is drawn in its own size, else the next step above.
float RasterStep(float scale) {
    if (std::abs(scale - 1) < .01f) return 1;
    return std::clamp(std::exp2(std::ceil(std::log2(scale) - .05f)), 1.f / 16, 8.f);
}

} // namespace

int Painter::LastWidth() { return Engine::Get().Part<LastPicture>().width; }

void Painter::Begin(DrawList& target, int pixelWidth) {
    const Vec2 screen = Engine::Get().ScreenSize();
    const float pixelsPerPoint = pixelWidth / screen.x;
    list = &target;
    list->Clear();
    toPixels = Vec2{1, -1} * (pixelsPerPoint * screen.y / worldHeight);
    middle = screen * (pixelsPerPoint / 2);
    list->width = pixelWidth;
    list->height = int(std::lround(screen.y * pixelsPerPoint));
    picture = {0, 0, float(list->width), float(list->height)};
    pixelsPerDesignUnit = pixelWidth / designWidth;
}

void Painter::PaintNode(DrawList& target, int pixelWidth, const Node& node, const Node* without) {
    Begin(target, pixelWidth);
    skipped = without;
    Paint(node, nullptr);
}

void Painter::PaintScene(DrawList& target, int pixelWidth) {
    Begin(target, pixelWidth);
    Engine::Get().Part<LastPicture>().width = pixelWidth;
    for (const Canvas* canvas : Canvas::InDrawOrder()) {
        opacity = 1;
        clip = -1;
        for (const Node* above = canvas->node->Parent(); above; above = above->Parent())
            if (const auto* group = above->Get<OpacityGroup>(); group && group->IsEnabled()) opacity *= group->opacity;
        Paint(*canvas->node, canvas);
    }
}

void Painter::Enter(const Node& node) {
    const Transform& world = node.ToWorld();
    x = Vec2(world.x) * toPixels;
    y = Vec2(world.y) * toPixels;
    origin = Vec2(world.origin) * toPixels + middle;
    const float scale = std::sqrt(std::max(x.LengthSquared(), y.LengthSquared())) / pixelsPerDesignUnit;
    const float step = RasterStep(scale);
    pixelsPerUnit = pixelsPerDesignUnit * step;
    isTurned = std::abs(x.y) >= .001f || std::abs(y.x) >= .001f;
    isStraight = !isTurned && std::abs(scale - 1) < .01f;
}

void Painter::Paint(const Node& node, const Canvas* canvas) {
    if (!node.IsActive() || &node == skipped) return;
    const std::array before{list->quads.size(), list->clips.size(), list->blurs.size()};
    const Passage* passage = nullptr;
    const float outerOpacity = opacity;
    const int outerClip = clip;
    bool clipsChildren = false;
    std::array<Graphic*, 8> graphics; // more on one node would hide each other
    size_t count = 0;
    for (const auto& component : node.components) {
        if (auto* graphic = dynamic_cast<Graphic*>(component.get())) {
            if (graphic->IsEnabled() && count < graphics.size()) graphics[count++] = graphic;
        } else if (const auto* group = dynamic_cast<OpacityGroup*>(component.get())) {
            if (group->IsEnabled()) opacity *= group->opacity;
        } else if (const auto* other = dynamic_cast<Canvas*>(component.get())) {
            if (other != canvas && other->DrawsByItself()) return;
        } else if (dynamic_cast<ClipArea*>(component.get())) {
            clipsChildren |= component->IsEnabled();
        } else if (const auto* passing = dynamic_cast<Passage*>(component.get())) {
            passage = passing;
            opacity *= passing->opacity;
        }
    }
    if (opacity >= invisible && count > 0) {
        Enter(node);
        const Rect place = node.LocalRect();
        for (size_t i = 0; i < count; ++i) graphics[i]->Paint(*this, place);
    }
    if (opacity >= invisible) {
        if (clipsChildren) Clip(node);
        for (const auto& child : node.children) Paint(*child, canvas);
    }
    if (passage && passage->scale != 1) Pass(*passage, before);
    opacity = outerOpacity;
    clip = outerClip;
}

void Painter::Pass(const Passage& passage, std::array<size_t, 3> since) {
    const Vec2 about = passage.about * toPixels + middle;
    const auto move = [&](Vec2 place) { return about + (place - about) * passage.scale; };
    const auto moveArea = [&](Rect& area) {
        const Vec2 corner = move(area.Position()), size = area.Size() * passage.scale;
        area = {corner.x, corner.y, size.x, size.y};
    };
    for (Quad& quad : list->quads | std::views::drop(since[0]))
        for (Vertex& corner : quad.corners) corner.place = move(corner.place);
    for (Rect& area : list->clips | std::views::drop(since[1])) moveArea(area);
    for (Blur& blur : list->blurs | std::views::drop(since[2])) moveArea(blur.area);
}

void Painter::Clip(const Node& node) {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const Vec3& corner : node.WorldCorners()) {
        const Vec2 pixel = Vec2(corner) * toPixels + middle;
        low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
        high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
    }
    Rect area{low.x, low.y, high.x - low.x, high.y - low.y};
    if (clip >= 0) area = area.Intersection(list->clips[clip]);
    clip = int(list->clips.size());
    list->clips.push_back(area);
}

void Painter::AddRectangle(const std::shared_ptr<const Bitmap>& bitmap, const Rect& place, const Colour& colour,
                           const Rect& part) {
    AddCorners(bitmap,
               {{{{place.x, place.Top()}, {part.x, part.y}},
                 {{place.Right(), place.Top()}, {part.Right(), part.y}},
                 {{place.Right(), place.y}, {part.Right(), part.Top()}},
                 {{place.x, place.y}, {part.x, part.Top()}}}},
               colour);
}

void Painter::AddPiece(const std::shared_ptr<const Bitmap>& bitmap, const Rect& place, const Colour& colour,
                       const Rect& part) {
    const bool wasStraight = std::exchange(isStraight, !isTurned);
    AddRectangle(bitmap, place, colour, part);
    isStraight = wasStraight;
}

void Painter::AddCorners(const std::shared_ptr<const Bitmap>& bitmap, const std::array<Vertex, 4>& corners,
                         const Colour& colour) {
    const float alpha = colour.a * opacity;
    if (alpha < invisible) return;
    Quad quad{bitmap, corners, colour.WithOpacity(alpha), clip, bitmap ? bitmap->Revision() : 0};
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (Vertex& corner : quad.corners) {
        Vec2& place = corner.place = ToPixels(corner.place);
        if (isStraight) place = {std::round(place.x), std::round(place.y)};
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    }
    const Rect& visible = clip < 0 ? picture : list->clips[clip];
    if (high.x > visible.x && high.y > visible.y && low.x < visible.Right() && low.y < visible.Top())
        list->quads.push_back(std::move(quad));
}

void Painter::AddPicture(const DrawList& drawn) {
    const int firstClip = int(list->clips.size());
    list->clips.insert(list->clips.end(), drawn.clips.begin(), drawn.clips.end());
    for (Quad quad : drawn.quads) {
        quad.colour.a *= opacity;
        quad.clip = quad.clip < 0 ? clip : quad.clip + firstClip;
        list->quads.push_back(std::move(quad));
    }
}

void Painter::AddBlur(const Rect& place, float strength, const void* owner, bool isFrozen) {
    const Vec2 a = ToPixels(place.Position()), b = ToPixels({place.Right(), place.Top()});
    const Rect area{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
    list->blurs.push_back({list->quads.size(), strength, area.Intersection(picture), owner, isFrozen});
}

} // namespace platform
