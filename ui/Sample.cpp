#include "ui/Sample.h"

#include "app/ServiceLocator.h"
#include "platform/widgets/ScrollView.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

namespace {

std::map<std::string, Sample>& AllSamples() {
    static std::map<std::string, Sample> samples; // filled by static constructors, before main() runs
    return samples;
}

} // namespace

Samples::Samples(const std::string& folder, std::vector<Sample> samples) {
    for (Sample& sample : samples) {
        sample.name = folder + "/" + sample.name;
        const std::string name = sample.name;
        if (!AllSamples().emplace(name, std::move(sample)).second)
            throw std::logic_error("two samples are called " + name);
    }
}

platform::Task<void> ShowEventsCard(std::string card) {
    HomeEntries::Get().tabRequested("EVENTS", "sample");
    co_await platform::Wait(std::chrono::seconds(1)); // waits until the cards have their final heights
    for (auto* page : ServiceLocator::UI->ActiveScene()->node->GetAllBelow<platform::ScrollView>()) {
        const platform::Node* found = page->node->IsActiveInTree() ? page->Content().Find(card) : nullptr;
        if (!found || !page->vertical) continue;
        const platform::Rect contentRect = page->Content().LocalRect(), cardRect = page->Content().BoundsOf(*found);
        const float scrollRange = contentRect.height - page->node->Size().y;
        constexpr float fadeHeight = 80; // height of the page's edge, where cards fade out
        const bool isVisible =
            contentRect.Top() - cardRect.Top() + cardRect.height <= page->node->Size().y - fadeHeight;
        if (scrollRange > 0 && !isVisible)
            page->SetNormalizedPosition(
                {0, 1 - std::clamp((contentRect.Top() - cardRect.Top() - fadeHeight) / scrollRange, 0.f, 1.f)});
    }
}

std::vector<const Sample*> Samples::All() { return Find(""); }

std::vector<const Sample*> Samples::Find(std::string_view nameOrFolder) {
    while (nameOrFolder.ends_with('/')) nameOrFolder.remove_suffix(1);
    std::vector<const Sample*> found;
    for (const auto& [name, sample] : AllSamples())
        if (nameOrFolder.empty() || name == nameOrFolder || name.starts_with(fmt::format("{}/", nameOrFolder)) ||
            name.ends_with(fmt::format("/{}", nameOrFolder)))
            found.push_back(&sample);
    return found;
}

} // namespace client
