// A developer page with the latest analytics events.
#include "devtools/StatsDevTools.h"
#include "analytics/AnalyticsManager.h"
#include "app/ServiceLocator.h"
#include "devtools/DeveloperTools.h"
#include "platform/draw/Markup.h"

namespace client {
namespace {

constexpr std::size_t maxLines = 200;

std::deque<std::string>& Lines() {
    static std::deque<std::string> lines;
    return lines;
}

std::string TextOf(const StatsValue& value) {
    return std::visit([](const auto& held) { return fmt::format("{}", held); }, value);
}

void AddLine(StatsAction action, const StatsProps& properties) {
    std::string line = fmt::format(
        "{:%H:%M:%S} {}", std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now()), NameOf(action));
    for (const auto& [property, value] : properties) line += fmt::format(", {}: {}", NameOf(property), TextOf(value));
    Lines().push_front(std::move(line));
    if (Lines().size() > maxLines) Lines().pop_back();
}

std::vector<DeveloperRow> Stats() {
    std::string text;
    for (const std::string& line : Lines()) text += platform::Markup::Escape(line) + "\n";
    return {{"", {{"Clear", [] { Lines().clear(); }}}}, {std::move(text), {}}};
}

const DeveloperTools statsTools([](DeveloperTools& tools) { tools.Page("Stats", &Stats); });

} // namespace

void ListenToAnalytics() {
    // The manager whose events are recorded; each restart of the game creates a new one.
    static std::weak_ptr<AnalyticsManager> observed;
    if (observed.lock() == ServiceLocator::Analytics) return;
    observed = ServiceLocator::Analytics;
    ServiceLocator::Analytics->AddProvider(&AddLine);
}

} // namespace client
