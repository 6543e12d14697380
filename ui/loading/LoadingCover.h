#pragma once

#include "ui/loading/LoadingScreen.h"
#include "ui/Loc.h"

namespace client {

/// Covers the screen as long as it exists, also when something goes wrong meanwhile. Empty texts are general ones.
class LoadingCover {
public:
    explicit LoadingCover(const char* titleKey) : LoadingCover(Loc::alize(titleKey), {}) {}
    LoadingCover(std::string title, std::string body) {
        WrapErrors(LoadingScreen::Display(std::move(title), std::move(body)));
    }
    ~LoadingCover() { WrapErrors(LoadingScreen::Hide()); }
    LoadingCover(const LoadingCover&) = delete;
};

/// Covers the screen until the work has its result.
template <class T> platform::Task<T> Covered(platform::Task<T> work, std::string title = {}, std::string body = {}) {
    const LoadingCover cover(std::move(title), std::move(body));
    co_return co_await work;
}

} // namespace client
