#pragma once

#include "platform/core/MainLoop.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"

#include <functional>
#include <typeinfo>
#include <vector>

namespace platform {

struct Operation;

/// An event, such as a tap or a new value. Each handler belongs to an object, and is no longer called after that object
/// is destroyed.
template <class... Args> class Signal {
public:
    using Handler = std::function<void(Args...)>;

    void Add(const Object& owner, Handler handler) {
        if (owner.weak_from_this().expired())
            throw std::logic_error("an object cannot add handlers in its constructor");
        handlers.push_back({&owner, std::make_shared<Handler>(std::move(handler)), nullptr, {}});
    }
    template <class Owner, class Base, class Result>
        requires std::derived_from<Owner, Base>
    void Add(Owner& owner, Result (Base::*method)(Args...)) {
        Add(owner, [&owner, method](Args... args) {
            if constexpr (std::is_void_v<Result>)
                (owner.*method)(args...);
            else
                WrapErrors((owner.*method)(args...));
        });
    }
    void Remove(const Object& owner) {
        std::erase_if(handlers, [&](const Entry& entry) { return entry.owner == &owner; });
    }
    void RemoveAll() { handlers.clear(); }
    bool IsEmpty() const {
        return std::ranges::none_of(handlers, [](const Entry& entry) { return bool(entry.owner); });
    }

    /// Calls all handlers, in the order in which they were added. If one throws, the error is logged and the others
    /// still run.
    void operator()(Args... args) {
        std::erase_if(handlers, [](const Entry& entry) { return !entry.owner; });
        for (const Entry& entry : std::vector(handlers))
            if (entry.owner) MainLoop::Get().RunGuarded("an event handler", [&] { (*entry.handler)(args...); });
    }

private:
    template <class> friend struct SignalField;
    struct Entry {
        Ref<const Object> owner;
        std::shared_ptr<Handler> handler;
        /// The function that a layout file connects to this signal. Null for handlers that code has added; these are
        /// not copied when the widget is copied.
        const Operation* operation;
        std::string argument;
    };
    std::vector<Entry> handlers;
};

} // namespace platform
