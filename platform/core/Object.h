#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace platform {

/// What is on screen or has tasks of its own. Made with std::make_shared and held by the core; everybody else keeps a
/// Ref. A task that works on an Object keeps its memory until the task ends, while every Ref already reads as empty.
class Object : public std::enable_shared_from_this<Object> {
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object() = default;

    bool IsDestroyed() const { return destroyed; }

protected:
    void MarkDestroyed() { destroyed = true; }

private:
    friend class TaskLife;
    friend void EndTasks(std::span<Object* const> owners);
    bool destroyed = false;
    int era = 0; // of its tasks: a new one begins with EndTasks
};

/// How long a task lives: as long as its owner, and no longer than to the next EndTasks for that one.
class TaskLife {
public:
    /// Without an owner it lives until it has finished.
    TaskLife() = default;
    /// The task keeps its owner in memory.
    explicit TaskLife(const Object* owner) : owner(owner), era(owner ? owner->era : 0) {}

    bool IsOver() const { return owner && (owner->IsDestroyed() || owner->era != era); }
    bool IsYoungerThan(const TaskLife& other) const { return number > other.number; }

private:
    static inline std::uint64_t tasks = 0; // so far
    const Object* owner = nullptr;
    int era = 0;
    std::uint64_t number = ++tasks;
};

/// Ends all tasks of these objects that run now, as if the objects were gone; their next tasks run as usual. The
/// caller's own task, if it is one of them, ends at its next wait.
void EndTasks(std::span<Object* const> owners);

/// Thrown where an empty Ref is used; ends the task or hook that did it.
struct GoneError : std::logic_error {
    using std::logic_error::logic_error;
};

/// Points at an Object without keeping it. Reads as empty once its target was destroyed.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T& target) : Ref(&target) {}
    Ref(T* target) : pointer(target) {
        if (target) life = AsObject(target)->weak_from_this();
    }
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : pointer(other.pointer), life(other.life) {}

    T* Get() const {
        const auto held = life.lock();
        return held && !held->IsDestroyed() ? pointer : nullptr;
    }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* target = Get()) return *target;
        throw GoneError("used after it was destroyed, or never set");
    }
    explicit operator bool() const { return Get() != nullptr; }
    template <class U> bool operator==(const Ref<U>& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }

private:
    template <class U> friend class Ref;
    template <class U> static const Object* AsObject(U* target) { return target; }

    T* pointer = nullptr;
    std::weak_ptr<const Object> life;
};

} // namespace platform
