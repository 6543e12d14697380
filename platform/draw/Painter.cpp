#include "platform/draw/Painter.h"

#include "platform/draw/FadingEdges.h"
#include "platform/draw/NodeTransition.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

namespace platform {
namespace {

constexpr float minOpacity = 1.f / 512;
constexpr float fadeLength = 48, // length of the fade at the edges of a scrolled list, in layout units
    maxFadeShare = .125f;        // maximum share of the list's visible length, so that short lists stay readable
constexpr int fadeSteps = 16;

struct LastPicture {
    int width = 0;
};

/// Rounds a scale up to a power of two, so that few sizes are rasterised.
float RasterStep(float scale) {
    if (std::abs(scale - 1) < .01f) return 1;
    return std::clamp(std::exp2(std::ceil(std::log2(scale) - .05f)), 1.f / 16, 8.f);
}

/// Returns the part of the quad between two positions along one axis. The edges of the quad must be parallel to the
/// axes.
Quad Slice(const Quad& quad, float Vec2::* along, float from, float to) {
    const auto cutAt = [&](const Vertex& corner, const Vertex& next, const Vertex& last, float position) {
        // The neighbouring corner on the other side of the cut.
        const Vertex& across = corner.position.*along != next.position.*along ? next : last;
        const float share = (position - corner.position.*along) / (across.position.*along - corner.position.*along);
        Vertex cut{corner.position + (across.position - corner.position) * share,
                   corner.texture + (across.texture - corner.texture) * share};
        // Cuts lie on the boundary between two pixels, so that neighbouring parts do not overlap.
        cut.position.*along = std::round(position);
        return cut;
    };
    const auto [low, high] =
        std::ranges::minmax(quad.corners | std::views::transform([&](const Vertex& v) { return v.position.*along; }));
    Quad part = quad;
    for (size_t i = 0; i < 4; ++i) {
        const Vertex& corner = quad.corners[i];
        part.corners[i] = cutAt(corner, quad.corners[(i + 1) % 4], quad.corners[(i + 3) % 4],
                                corner.position.*along == low ? std::max(from, low) : std::min(to, high));
    }
    if (!quad.bitmap) return part;
    // If the part shows less than one pixel of the bitmap, widens it to a whole pixel, since the software renderer
    // samples smaller parts wrongly.
    const float pixels = float(along == &Vec2::x ? quad.bitmap->Width() : quad.bitmap->Height());
    const auto [first, last] =
        std::ranges::minmax(part.corners | std::views::transform([&](const Vertex& v) { return v.texture.*along; }));
    if ((last - first) * pixels >= 1) return part;
    const float pixel = std::floor((first + last) / 2 * pixels);
    for (size_t i = 0; i < 4; ++i)
        part.corners[i].texture.*along = (pixel + (quad.corners[i].position.*along == high)) / pixels;
    return part;
}

bool IsAxisAligned(const Quad& quad) {
    for (size_t i = 0; i < 4; ++i) {
        const Vec2 edge = quad.corners[(i + 1) % 4].position - quad.corners[i].position;
        if ((edge.x == 0) == (edge.y == 0)) return false;
    }
    return true;
}

/// Fades all quads from index `since` on: they are invisible at `edge`, and have their full opacity at `end`.
void Fade(std::vector<Quad>& quads, size_t since, float Vec2::* along, float edge, float end) {
    const float low = std::round(std::min(edge, end)), high = std::round(std::max(edge, end));
    const float step = std::max(1.f, std::round((high - low) / fadeSteps)); // whole pixels, so that no seam shows
    const auto opacityAt = [&](float position) { return std::clamp((position - edge) / (end - edge), 0.f, 1.f); };
    std::vector<Quad> faded;
    for (Quad& quad : quads | std::views::drop(since)) {
        const auto [first, last] = std::ranges::minmax(
            quad.corners | std::views::transform([&](const Vertex& v) { return v.position.*along; }));
        if (last <= low || first >= high) {
            faded.push_back(std::move(quad));
            continue;
        }
        if (!IsAxisAligned(quad)) {
            quad.colour.a *= opacityAt((first + last) / 2);
            faded.push_back(std::move(quad));
            continue;
        }
        for (float from = first, to; from < last; from = to) {
            to = from < low ? low : from >= high ? last : low + (std::floor((from - low) / step) + 1) * step;
            to = std::min(to, last);
            const float opacity = opacityAt((from + to) / 2);
            if (opacity <= 0) continue;
            faded.push_back(Slice(quad, along, from, to));
            faded.back().colour.a *= opacity;
        }
    }
    quads.resize(since);
    std::ranges::move(faded, std::back_inserter(quads));
}

} // namespace

int Painter::LastWidth() { return Engine::Get().Part<LastPicture>().width; }

void Painter::BeginPicture(DrawList& target, int pixelWidth) {
    const Vec2 screen = Engine::Get().ScreenSize();
    const float pixelsPerPoint = pixelWidth / screen.x;
    list = &target;
    list->Clear();
    toPixels = Vec2{1, -1} * (pixelsPerPoint * screen.y / worldHeight);
    pictureCentre = screen * (pixelsPerPoint / 2);
    list->width = pixelWidth;
    list->height = int(std::lround(screen.y * pixelsPerPoint));
    picture = {0, 0, float(list->width), float(list->height)};
    pixelsPerDesignUnit = pixelWidth / designWidth;
}

void Painter::PaintNode(DrawList& target, int pixelWidth, const Node& node, const Node* excluded) {
    BeginPicture(target, pixelWidth);
    skipped = excluded;
    Paint(node, nullptr);
}

void Painter::PaintScene(DrawList& target, int pixelWidth) {
    BeginPicture(target, pixelWidth);
    Engine::Get().Part<LastPicture>().width = pixelWidth;
    for (const Canvas* canvas : Canvas::InDrawOrder()) {
        opacity = 1;
        clip = -1;
        for (const Node* above = canvas->node->Parent(); above; above = above->Parent())
            if (const auto* group = above->Get<OpacityGroup>(); group && group->IsEnabled()) opacity *= group->opacity;
        Paint(*canvas->node, canvas);
    }
}

void Painter::EnterNodeSpace(const Node& node) {
    const Transform& world = node.ToWorld();
    x = Vec2(world.x) * toPixels;
    y = Vec2(world.y) * toPixels;
    origin = Vec2(world.origin) * toPixels + pictureCentre;
    const float scale = std::sqrt(std::max(x.LengthSquared(), y.LengthSquared())) / pixelsPerDesignUnit;
    const float step = RasterStep(scale);
    pixelsPerUnit = pixelsPerDesignUnit * step;
    isTurned = std::abs(x.y) >= .001f || std::abs(y.x) >= .001f;
    isPixelAligned = !isTurned && std::abs(scale - 1) < .01f;
}

void Painter::Paint(const Node& node, const Canvas* canvas) {
    if (!node.IsActive() || &node == skipped) return;
    const std::array countsBefore{list->quads.size(), list->clips.size(), list->blurs.size()};
    const NodeTransition* transition = nullptr;
    const float outerOpacity = opacity;
    const int outerClip = clip;
    bool clipsChildren = false;
    std::array<Graphic*, 8> graphics; // maximum per node; further graphics are not drawn
    size_t count = 0;
    for (const auto& component : node.components) {
        if (auto* graphic = dynamic_cast<Graphic*>(component.get())) {
            if (graphic->IsEnabled() && count < graphics.size()) graphics[count++] = graphic;
        } else if (const auto* group = dynamic_cast<OpacityGroup*>(component.get())) {
            if (group->IsEnabled()) opacity *= group->opacity;
        } else if (const auto* nestedCanvas = dynamic_cast<Canvas*>(component.get())) {
            if (nestedCanvas != canvas && nestedCanvas->IsDrawnSeparately()) return;
        } else if (dynamic_cast<ClipArea*>(component.get())) {
            clipsChildren |= component->IsEnabled();
        } else if (const auto* nodeTransition = dynamic_cast<NodeTransition*>(component.get())) {
            transition = nodeTransition;
            opacity *= nodeTransition->opacity;
        }
    }
    if (opacity >= minOpacity && count > 0) {
        EnterNodeSpace(node);
        const Rect bounds = node.LocalRect();
        for (size_t i = 0; i < count; ++i) graphics[i]->Paint(*this, bounds);
    }
    if (opacity >= minOpacity) {
        if (clipsChildren) Clip(node);
        const size_t quads = list->quads.size(), blurs = list->blurs.size();
        for (const auto& child : node.children) Paint(*child, canvas);
        const auto* edges = clipsChildren ? node.Get<FadingEdges>() : nullptr;
        if (edges && edges->content && blurs == list->blurs.size()) FadeAtEdges(node, *edges->content, quads);
    }
    if (transition && transition->scale != 1) ApplyTransition(*transition, countsBefore);
    opacity = outerOpacity;
    clip = outerClip;
}

void Painter::ApplyTransition(const NodeTransition& transition, std::array<size_t, 3> since) {
    const Vec2 centre = transition.centre * toPixels + pictureCentre;
    const auto move = [&](Vec2 position) { return centre + (position - centre) * transition.scale; };
    const auto moveArea = [&](Rect& area) {
        const Vec2 corner = move(area.Position()), size = area.Size() * transition.scale;
        area = {corner.x, corner.y, size.x, size.y};
    };
    for (Quad& quad : list->quads | std::views::drop(since[0]))
        for (Vertex& corner : quad.corners) corner.position = move(corner.position);
    for (Rect& area : list->clips | std::views::drop(since[1])) moveArea(area);
    for (Blur& blur : list->blurs | std::views::drop(since[2])) moveArea(blur.area);
}

Rect Painter::PixelBounds(const Node& node) const {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const Vec3& corner : node.WorldCorners()) {
        const Vec2 pixel = Vec2(corner) * toPixels + pictureCentre;
        low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
        high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Painter::Clip(const Node& node) {
    Rect area = PixelBounds(node);
    if (clip >= 0) area = area.Intersection(list->clips[clip]);
    clip = int(list->clips.size());
    list->clips.push_back(area);
}

void Painter::FadeAtEdges(const Node& node, const Node& content, size_t since) {
    const Rect visibleArea = list->clips[size_t(clip)], nodeArea = PixelBounds(node),
               contentArea = PixelBounds(content);
    // Converts the length to pixels, at the scale at which this node is drawn.
    const float scaledFade = fadeLength * nodeArea.height / std::max(node.Size().y, 1.f);
    const auto fade = [&](float Vec2::* along, float edge, float ownEdge, float hidden, float inwards) {
        if (std::abs(edge - ownEdge) >= 1) return; // an outer list clips this edge, and fades it itself
        const float visibleLength = along == &Vec2::x ? visibleArea.width : visibleArea.height;
        const float length = std::min({hidden, scaledFade, maxFadeShare * visibleLength});
        if (length >= 1) Fade(list->quads, since, along, edge, edge + length * inwards);
    };
    // No fade at the edges of the screen.
    if (visibleArea.x > 0) fade(&Vec2::x, visibleArea.x, nodeArea.x, visibleArea.x - contentArea.x, 1);
    if (visibleArea.Right() < picture.width)
        fade(&Vec2::x, visibleArea.Right(), nodeArea.Right(), contentArea.Right() - visibleArea.Right(), -1);
    if (visibleArea.y > 0) fade(&Vec2::y, visibleArea.y, nodeArea.y, visibleArea.y - contentArea.y, 1);
    if (visibleArea.Top() < picture.height)
        fade(&Vec2::y, visibleArea.Top(), nodeArea.Top(), contentArea.Top() - visibleArea.Top(), -1);
}

void Painter::AddRectangle(const std::shared_ptr<const Bitmap>& bitmap, const Rect& rectangle, const Colour& colour,
                           const Rect& part) {
    AddQuad(bitmap,
            {{{{rectangle.x, rectangle.Top()}, {part.x, part.y}},
              {{rectangle.Right(), rectangle.Top()}, {part.Right(), part.y}},
              {{rectangle.Right(), rectangle.y}, {part.Right(), part.Top()}},
              {{rectangle.x, rectangle.y}, {part.x, part.Top()}}}},
            colour);
}

void Painter::AddPiece(const std::shared_ptr<const Bitmap>& bitmap, const Rect& rectangle, const Colour& colour,
                       const Rect& part) {
    const bool wasPixelAligned = std::exchange(isPixelAligned, !isTurned);
    AddRectangle(bitmap, rectangle, colour, part);
    isPixelAligned = wasPixelAligned;
}

void Painter::AddQuad(const std::shared_ptr<const Bitmap>& bitmap, const std::array<Vertex, 4>& corners,
                      const Colour& colour) {
    const float alpha = colour.a * opacity;
    if (alpha < minOpacity) return;
    Quad quad{bitmap, corners, colour.WithOpacity(alpha), clip, bitmap ? bitmap->Revision() : 0};
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (Vertex& corner : quad.corners) {
        Vec2& position = corner.position = ToPixels(corner.position);
        if (isPixelAligned) position = {std::round(position.x), std::round(position.y)};
        low = {std::min(low.x, position.x), std::min(low.y, position.y)};
        high = {std::max(high.x, position.x), std::max(high.y, position.y)};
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

void Painter::AddBlur(const Rect& rectangle, float strength, const void* owner, bool isFrozen) {
    const Vec2 a = ToPixels(rectangle.Position()), b = ToPixels({rectangle.Right(), rectangle.Top()});
    const Rect area{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
    list->blurs.push_back({list->quads.size(), strength, area.Intersection(picture), owner, isFrozen});
}

} // namespace platform
