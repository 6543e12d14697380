#include "platform/scene/Canvas.h"

#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

namespace {
std::vector<std::string>& Bands() {
    static std::vector<std::string> bands;
    return bands;
}
} // namespace

void Canvas::Describe(Description& d) { d.Optional<&Canvas::band, &Canvas::order>(); }
void Canvas::SetBands(std::vector<std::string> lowestFirst) { Bands() = std::move(lowestFirst); }

void Canvas::OnCreated() { FitScreen(); }

void Canvas::FitScreen() {
    if (node->Parent()) return;
    const Vec2 screen = Engine::Get().ScreenSize();
    const float height = designWidth * screen.y / screen.x;
    node->SetAnchors({.5f, .5f}, {.5f, .5f});
    node->SetPivot({.5f, .5f});
    node->SetSizeDelta({designWidth, height});
    node->SetScale(worldHeight / height);
    node->SetLocalPosition({});
}

bool Canvas::DrawsByItself() const { return !band.empty() || !node->Parent() || !node->Parent()->GetUpwards<Canvas>(); }

std::vector<Canvas*> Canvas::InDrawOrder() {
    std::vector<Canvas*> canvases;
    for (const Node* root : Engine::Get().Roots())
        for (Canvas* canvas : root->GetAllBelow<Canvas>())
            if (canvas->node->IsActiveInTree() && canvas->DrawsByItself()) canvases.push_back(canvas);
    std::ranges::stable_sort(canvases, {}, [](const Canvas* canvas) {
        const auto& bands = Bands();
        const auto at = std::ranges::find(bands, canvas->band);
        return std::pair(at == bands.end() ? -1 : int(at - bands.begin()), canvas->order);
    });
    return canvases;
}

void OpacityGroup::Describe(Description& d) {
    d.Optional<&OpacityGroup::opacity, &OpacityGroup::interactable, &OpacityGroup::blocksTouches>();
}

} // namespace platform
