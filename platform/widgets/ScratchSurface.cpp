#include "platform/widgets/ScratchSurface.h"

#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

void ScratchSurface::Describe(Description& d) {
    TextureImage::Describe(d);
    d.Event<&ScratchSurface::progress>("progress");
    d.Bind<&ScratchSurface::cover>();
    d.Optional<&ScratchSurface::canBeErased, &ScratchSurface::eraserSize>();
}

void ScratchSurface::OnFirstFrame() {
    if (!remaining) RestoreCover();
}

void ScratchSurface::RestoreCover() {
    const auto coverBitmap = cover ? cover.texture->At(1) : nullptr;
    remaining = coverBitmap ? std::make_shared<Bitmap>(coverBitmap->Width(), coverBitmap->Height())
                            : std::make_shared<Bitmap>(64, 64);
    if (coverBitmap)
        std::ranges::copy(coverBitmap->Pixels(), remaining->Edit().begin());
    else
        remaining->Fill(white);
    initiallyCovered = CountCovered(); // counted, since a cover may have transparent parts
    texture = std::make_shared<Texture>(remaining);
}

void ScratchSurface::Clear() {
    if (remaining) std::ranges::fill(remaining->Edit(), 0u);
}

/// Counts the samples that are still covered. Each square of 8 by 8 pixels has one sample, which is precise enough.
int ScratchSurface::CountCovered() const {
    constexpr int step = 8;
    int covered = 0;
    for (int y = step / 2; remaining && y < remaining->Height(); y += step)
        for (int x = step / 2; x < remaining->Width(); x += step)
            covered += remaining->Pixels()[std::size_t(y * remaining->Width() + x)] >> 24 != 0;
    return covered;
}

float ScratchSurface::Progress() const {
    return initiallyCovered ? 1 - float(CountCovered()) / float(initiallyCovered) : 0;
}

std::optional<Vec2> ScratchSurface::ToPixel(const PointerEvent& event) const {
    const auto finger = Engine::Get().ScreenToLocal(event.position, *node);
    const Rect area = node->LocalRect();
    if (!finger || !remaining || area.width <= 0 || area.height <= 0) return {};
    return Vec2{(finger->x - area.x) / area.width * float(remaining->Width()),
                (area.y + area.height - finger->y) / area.height * float(remaining->Height())};
}

void ScratchSurface::OnPointerDown(PointerEvent& event) {
    event.hasDragThreshold = false;
    if (const auto pixel = ToPixel(event)) EraseLine(lastPixel = *pixel, *pixel);
}

void ScratchSurface::OnDrag(PointerEvent& event) {
    if (const auto pixel = ToPixel(event)) EraseLine(std::exchange(lastPixel, *pixel), *pixel);
}

void ScratchSurface::EraseLine(Vec2 from, Vec2 to) {
    if (!canBeErased) return;
    const float previousProgress = Progress(), radius = eraserSize / 2 * float(remaining->Width()) / node->Size().x;
    const Vec2 segment = to - from;
    const float lengthSquared = segment.x * segment.x + segment.y * segment.y;
    const auto pixels = remaining->Edit();
    const auto range = [radius](float a, float b, int size) {
        return std::pair(std::clamp(int(std::min(a, b) - radius), 0, size),
                         std::clamp(int(std::max(a, b) + radius) + 1, 0, size));
    };
    const auto [top, bottom] = range(from.y, to.y, remaining->Height());
    const auto [left, right] = range(from.x, to.x, remaining->Width());
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x) {
            const Vec2 point = Vec2{float(x), float(y)} - from;
            const float share = lengthSquared > 0
                                    ? std::clamp((point.x * segment.x + point.y * segment.y) / lengthSquared, 0.f, 1.f)
                                    : 0;
            const Vec2 offset = point - segment * share; // from the nearest point of the line
            if (offset.x * offset.x + offset.y * offset.y <= radius * radius)
                pixels[std::size_t(y * remaining->Width() + x)] = 0;
        }
    if (const float newProgress = Progress(); newProgress > previousProgress) progress(newProgress);
}

} // namespace platform
