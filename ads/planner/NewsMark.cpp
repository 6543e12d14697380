#include "ads/planner/NewsMark.h"

#include "ads/planner/Pace.h"
#include "platform/scene/Canvas.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// All badges that are enabled now.
struct NewsMarks : platform::Object {
    static NewsMarks& Get() {
        auto& all = platform::Engine::Get().Part<NewsMarks>();
        if (!std::exchange(all.isFollowing, true)) HomeEntries::Get().changed.Add(all, &NewsMarks::Arrange);
        return all;
    }

    void Arrange() {
        std::erase_if(marks, [](const auto& mark) { return !mark; });
        std::ranges::stable_sort(marks, {}, [](const auto& mark) { return mark->Order; });
        const int room = MaxNewsMarks();
        for (int i = 0; i < int(marks.size()); ++i)
            marks[std::size_t(i)]->node->GetOrAdd<platform::OpacityGroup>().opacity = i < room ? 1 : 0;
    }

    std::vector<platform::Ref<NewsMark>> marks;
    bool isFollowing = false;
};

void NewsMark::OnEnabled() {
    NewsMarks::Get().marks.emplace_back(*this);
    NewsMarks::Get().Arrange();
}

void NewsMark::OnDisabled() {
    std::erase_if(NewsMarks::Get().marks, [this](const auto& mark) { return mark.Get() == this; });
    NewsMarks::Get().Arrange();
}

} // namespace client
