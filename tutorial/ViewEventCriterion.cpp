#include "tutorial/ViewEventCriterion.h"

#include "app/Envelope.h"
#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace game {

namespace {

bool EqualsIgnoringCase(const std::string& a, const std::string& b) {
    return icu::UnicodeString::fromUTF8(a).caseCompare(icu::UnicodeString::fromUTF8(b), U_FOLD_CASE_DEFAULT) == 0;
}

/// Whether the event is about `subject`, such as the id of a button. Always true for types of events that have no
/// subject.
bool IsAbout(const ViewEvent& event, const std::string& subject) {
    switch (event.ViewEventType_case()) {
    case ViewEvent::kButtonClicked: return EqualsIgnoringCase(event.button_clicked().button_id(), subject);
    case ViewEvent::kCommandEnqueued: return event.command_enqueued().command_name() == subject;
    case ViewEvent::kHintCompleted: return EqualsIgnoringCase(event.hint_completed().word(), subject);
    case ViewEvent::kPowerUpSequenceBegin:
        return EqualsIgnoringCase(event.power_up_sequence_begin().power_up(), subject);
    case ViewEvent::kPowerUpSequenceComplete:
        return EqualsIgnoringCase(event.power_up_sequence_complete().power_up(), subject);
    case ViewEvent::kScreenShown: return EqualsIgnoringCase(event.screen_shown().screen_id(), subject);
    default: return true;
    }
}

} // namespace

bool Match(const UXScriptViewEventCriteria& criteria, const ViewEvent& event) {
    return std::ranges::any_of(criteria.events(), [&](const UXScriptValidViewEvent& entry) {
        return entry.event_name() == CaseName(event) &&
               (entry.event_criteria().empty() || IsAbout(event, entry.event_criteria()));
    });
}

} // namespace game

namespace client {

void ViewEventCriterion::BeginWatch(game::UXScriptViewEventCriteria newCriteria, std::function<void()> callback) {
    EndWatch();
    criteria = std::move(newCriteria);
    onAchieved = std::move(callback);
    ServiceLocator::ViewEvents->OnAny(*this, &ViewEventCriterion::OnViewEventRaised);
}

void ViewEventCriterion::EndWatch() {
    onAchieved = nullptr;
    if (ServiceLocator::ViewEvents) ServiceLocator::ViewEvents->OffAll(*this);
}

void ViewEventCriterion::OnViewEventRaised(const game::ViewEvent& event) {
    if (!onAchieved || !game::Match(criteria, event)) return;
    const auto achieved = std::exchange(onAchieved, nullptr);
    EndWatch(); // stop listening first, because the callback may call BeginWatch again
    achieved();
}

} // namespace client
