#pragma once

#include "platform/core/Task.h"

#include <functional>
#include <tuple>

namespace client {

/// Makes a function with a callback awaitable:
/// `co_await CallbackWrapper<int>::Await([](auto done) { Ask(done); })`. Only the first result counts.
template <class... T> struct CallbackWrapper {
    using Result = std::conditional_t<sizeof...(T) == 1, std::tuple_element_t<0, std::tuple<T...>>, std::tuple<T...>>;

    template <class F> static platform::Task<Result> Await(F&& function) {
        platform::Promise<Result> result;
        function([result](T... value) mutable { result.Resolve(Result(std::move(value)...)); });
        return result.Wait();
    }
};

} // namespace client
