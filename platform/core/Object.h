#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace platform {

/// Base class of objects to which a Ref can point. Only the owner of an object keeps a shared_ptr to it; all other code
/// keeps a Ref.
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
    friend void CancelTasks(std::span<Object* const> owners);
    bool destroyed = false;
    int generation = 0; // increased by CancelTasks, which ends all tasks that began with a lower number
};

/// The lifetime of a task: ends with its owner, or with the next CancelTasks for that owner.
class TaskLife {
public:
    /// Without an owner the task runs until it has finished.
    TaskLife() = default;
    /// Does not keep the owner in memory. The task has to do that for as long as this object exists.
    explicit TaskLife(const Object* owner) : owner(owner), generation(owner ? owner->generation : 0) {}

    bool IsOver() const { return owner && (owner->IsDestroyed() || owner->generation != generation); }
    bool IsYoungerThan(const TaskLife& other) const { return creationOrder > other.creationOrder; }

private:
    static inline std::uint64_t tasks = 0; // number of tasks created so far
    const Object* owner = nullptr;
    int generation = 0;
    std::uint64_t creationOrder = ++tasks;
};

/// Ends all running tasks of these objects. If the calling task is one of them, it ends at its next `co_await`.
void CancelTasks(std::span<Object* const> owners);

/// Thrown when code dereferences an empty Ref, changes a destroyed node, or needs the result of a task that has ended
/// without one. Ends the calling task or event handler.
struct DestroyedObjectError : std::logic_error {
    using std::logic_error::logic_error;
};

/// A weak reference to an Object; empty once the object was destroyed.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T& target) : Ref(&target) {}
    Ref(T* target) : pointer(target) {
        if (target) lifetime = AsObject(target)->weak_from_this();
    }
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : pointer(other.pointer), lifetime(other.lifetime) {}

    T* Get() const {
        const auto locked = lifetime.lock();
        return locked && !locked->IsDestroyed() ? pointer : nullptr;
    }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* target = Get()) return *target;
        throw DestroyedObjectError("a Ref was used that is empty or whose object is destroyed");
    }
    explicit operator bool() const { return Get() != nullptr; }
    template <class U> bool operator==(const Ref<U>& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }

private:
    template <class U> friend class Ref;
    template <class U> static const Object* AsObject(U* target) { return target; }

    T* pointer = nullptr;
    std::weak_ptr<const Object> lifetime;
};

} // namespace platform
