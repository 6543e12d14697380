#pragma once

#include "app/Envelope.h"
#include "platform/core/Object.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace client {

/// Delivers events to the subscribers of their payload type. A subscription ends with its owner.
template <class Envelope> class EventBus {
public:
    /// Subscribes to events of the handler's payload type. With a `subject`, the handler is called only for events
    /// about that subject.
    template <class Owner, class Payload>
    void On(Owner& owner, void (Owner::*handler)(const Payload&), std::string subject = {}) {
        Add(Key<Payload>(std::move(subject)), owner, HandlerId(handler),
            [&owner, handler](const Envelope& event) { (owner.*handler)(game::PayloadOf<Payload>(event)); });
    }
    template <class Payload, class Owner, class F> void On(Owner& owner, F handler, std::string subject = {}) {
        Add(Key<Payload>(std::move(subject)), owner, {},
            [handler = std::move(handler)](const Envelope& event) { handler(game::PayloadOf<Payload>(event)); });
    }
    /// Subscribes to all events. For each event, these handlers are called before those that have subscribed to its
    /// payload type.
    template <class Owner> void OnAny(Owner& owner, void (Owner::*handler)(const Envelope&)) {
        Add({}, owner, HandlerId(handler), [&owner, handler](const Envelope& event) { (owner.*handler)(event); });
    }

    /// Removes the latest subscription of this handler.
    template <class Owner, class Payload>
    void Off(const Owner& owner, void (Owner::*handler)(const Payload&), std::string subject = {}) {
        if constexpr (std::is_same_v<Payload, Envelope>)
            Remove({}, owner, HandlerId(handler));
        else
            Remove(Key<Payload>(std::move(subject)), owner, HandlerId(handler));
    }
    /// Removes all subscriptions of this owner.
    void OffAll(const platform::Object& owner) {
        for (auto& [key, list] : subscriptions)
            EditSubscriptions(list, [&](auto& all) {
                std::erase_if(all, [&](const auto& subscription) { return subscription.owner == &owner; });
            });
    }

    /// Calls the event's subscribers. If a subscriber throws an exception, the remaining ones are not called, and the
    /// caller receives the exception.
    void Deliver(const Envelope& event) const {
        CallSubscribers({}, event);
        const auto* field = game::CurrentCase(event);
        if (!field) return;
        CallSubscribers({field->number(), {}}, event);
        if (!event.subject().empty()) CallSubscribers({field->number(), event.subject()}, event);
    }

private:
    struct Subscription {
        platform::Ref<const platform::Object> owner;
        std::string handlerId; // identifies the handler in Off(); the bytes of the member function's address
        std::function<void(const Envelope&)> call;
    };
    using List = std::shared_ptr<const std::vector<Subscription>>;
    using CaseAndSubject = std::pair<int, std::string>;

    template <class Payload> static CaseAndSubject Key(std::string subject) {
        return {game::CaseOf<Envelope, Payload>().number(), std::move(subject)};
    }
    template <class Handler> static std::string HandlerId(Handler handler) {
        return {reinterpret_cast<const char*>(&handler), sizeof handler};
    }

    void Add(CaseAndSubject key, const platform::Object& owner, std::string handlerId,
             std::function<void(const Envelope&)> call) {
        const platform::Ref<const platform::Object> ref(owner);
        if (!ref) throw std::logic_error("an object cannot subscribe in its constructor or after its destruction");
        EditSubscriptions(subscriptions[std::move(key)], [&](auto& all) {
            std::erase_if(all, [](const Subscription& subscription) { return !subscription.owner; });
            all.push_back({ref, std::move(handlerId), std::move(call)});
        });
    }
    void Remove(const CaseAndSubject& key, const platform::Object& owner, const std::string& handlerId) {
        const auto found = subscriptions.find(key);
        if (found == subscriptions.end()) return;
        EditSubscriptions(found->second, [&](auto& all) {
            const auto last = std::find_if(all.rbegin(), all.rend(), [&](const Subscription& subscription) {
                return subscription.owner == &owner && subscription.handlerId == handlerId;
            });
            if (last != all.rend()) all.erase(std::next(last).base());
        });
    }
    /// Changes a copy of the list and then replaces the list, since subscribers may change it while an event is being
    /// delivered.
    template <class F> static void EditSubscriptions(List& list, F change) {
        auto copy =
            list ? std::make_shared<std::vector<Subscription>>(*list) : std::make_shared<std::vector<Subscription>>();
        change(*copy);
        list = std::move(copy);
    }
    void CallSubscribers(const CaseAndSubject& key, const Envelope& event) const {
        const auto found = subscriptions.find(key);
        if (found == subscriptions.end()) return;
        const List list = found->second;
        for (const auto& subscription : *list)
            if (subscription.owner) subscription.call(event);
    }

    std::map<CaseAndSubject, List> subscriptions;
};

} // namespace client
