#pragma once

#include "app/EventBus.h"
#include "content/EntityTemplateProvider.h"
#include "platform/core/Time.h"

#include <memory>
#include <typeindex>
#include <unordered_map>

namespace client {
class ExperimentManager;
}

namespace game {

/// The player of the running game: the saved record, and state that is not saved. Rules that only read the record take
/// `const Player&`, to which a LivePlayer converts; all others take this.
class LivePlayer : public platform::Object {
public:
    explicit LivePlayer(std::shared_ptr<const IEntityTemplateProvider> templates, Player record = {})
        : record(std::move(record)), templates(std::move(templates)) {}

    operator const Player&() const { return record; }
    const IEntityTemplateProvider& Templates() const { return *templates; }

    /// Queues a model event; it is delivered after the batch of the command that runs now.
    template <class Payload> void Raise(Payload payload, std::string subject = {}) {
        auto& event = pendingEvents.emplace_back(Wrap<ModelEvent>(std::move(payload)));
        event.set_subject(std::move(subject));
    }

    /// Returns a feature's helper for this player, such as RandomManager: created on first use, never saved. Its
    /// constructor takes the LivePlayer, which outlives it.
    template <class Helper> Helper& Get() {
        auto& helper = helpers[typeid(Helper)];
        if (!helper) helper = std::make_shared<Helper>(*this);
        return *static_cast<Helper*>(helper.get());
    }

    Player record;
    /// When the running batch started; the command's own time is in its CommandScope.
    Time commandTime;
    client::EventBus<ModelEvent> events;
    std::vector<ModelEvent> pendingEvents;
    std::shared_ptr<client::ExperimentManager> experiments; // null until they are set up

private:
    std::shared_ptr<const IEntityTemplateProvider> templates;
    std::unordered_map<std::type_index, std::shared_ptr<void>> helpers;
};

template <class Component> const Component* FindComponent(const LivePlayer& player, int etid) {
    return FindComponent<Component>(player.Templates(), etid);
}

} // namespace game
