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

/// The player of the running game: the saved record, and state that is not saved.
class LivePlayer : public platform::Object {
public:
    explicit LivePlayer(std::shared_ptr<const IEntityTemplateProvider> templates, Player record = {})
        : record(std::move(record)), templates(std::move(templates)) {}

    operator const Player&() const { return record; }
    const IEntityTemplateProvider& Templates() const { return *templates; }

    /// Queues an event, which is delivered after the current batch of commands.
    template <class Payload> void Raise(Payload payload, std::string subject = {}) {
        auto& event = pendingEvents.emplace_back(Wrap<ModelEvent>(std::move(payload)));
        event.set_subject(std::move(subject));
    }

    /// Returns this player's object of the type `Helper`. The object is created on first use, and never saved.
    template <class Helper> Helper& Get() {
        auto& helper = helpers[typeid(Helper)];
        if (!helper) helper = std::make_shared<Helper>(*this);
        return *static_cast<Helper*>(helper.get());
    }

    Player record;
    /// The time when the current batch of commands started. The time of a single command is in its CommandScope.
    Time commandTime;
    client::EventBus<ModelEvent> events;
    std::vector<ModelEvent> pendingEvents;
    std::shared_ptr<client::ExperimentManager> experiments; // null until the experiments are loaded

private:
    std::shared_ptr<const IEntityTemplateProvider> templates;
    std::unordered_map<std::type_index, std::shared_ptr<void>> helpers;
};

template <class Component> const Component* FindComponent(const LivePlayer& player, int etid) {
    return FindComponent<Component>(player.Templates(), etid);
}

} // namespace game
