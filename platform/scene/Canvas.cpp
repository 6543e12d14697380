#include "platform/scene/Canvas.h"

#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

namespace {
std::vector<std::string>& Bands() {
    static std::vector<std::string> bands;
    return bands;
}

/// All canvases that were ever shown and still exist. Each frame needs them, and a search of the whole tree is slow.
std::vector<Ref<Canvas>>& AllCanvases() {
    static std::vector<Ref<Canvas>> canvases;
    return canvases;
}

/// Returns a sort key that is less for nodes earlier in the tree.
std::vector<int> TreeOrder(const Node& node) {
    std::vector<int> order;
    for (const Node* at = &node; at; at = at->Parent()) order.push_back(at->SiblingIndex());
    std::ranges::reverse(order);
    return order;
}
} // namespace

void Canvas::Describe(Description& d) { d.Optional<&Canvas::band, &Canvas::order>(); }
void Canvas::SetBands(std::vector<std::string> lowestFirst) { Bands() = std::move(lowestFirst); }

void Canvas::OnCreated() {
    AllCanvases().push_back(*this);
    FitScreen();
}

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

bool Canvas::IsDrawnSeparately() const {
    return !band.empty() || !node->Parent() || !node->Parent()->GetUpwards<Canvas>();
}

std::vector<Canvas*> Canvas::InDrawOrder() {
    std::erase_if(AllCanvases(), [](const Ref<Canvas>& canvas) { return !canvas; });
    std::vector<std::tuple<int, int, std::vector<int>, Canvas*>> found;
    for (const Ref<Canvas>& canvas : AllCanvases()) {
        if (!canvas->node->IsActiveInTree() || !canvas->IsDrawnSeparately()) continue;
        const auto& bands = Bands();
        const auto band = std::ranges::find(bands, canvas->band);
        found.emplace_back(band == bands.end() ? -1 : int(band - bands.begin()), canvas->order,
                           TreeOrder(*canvas->node), canvas.Get());
    }
    std::ranges::sort(found);
    std::vector<Canvas*> canvases;
    for (const auto& entry : found) canvases.push_back(std::get<Canvas*>(entry));
    return canvases;
}

void OpacityGroup::Describe(Description& d) {
    d.Optional<&OpacityGroup::opacity, &OpacityGroup::interactable, &OpacityGroup::blocksTouches>();
}

} // namespace platform
