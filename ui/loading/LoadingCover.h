#pragma once

#include "ui/loading/LoadingScreen.h"
#include "ui/Loc.h"

namespace client {

/// Shows the loading screen as long as this object exists, so that an exception hides it too. Empty texts are replaced
/// with default ones.
class LoadingCover {
public:
    explicit LoadingCover(const char* titleKey) : LoadingCover(Loc::alize(titleKey), {}) {}
    LoadingCover(std::string title, std::string body) {
        WrapErrors(LoadingScreen::Display(std::move(title), std::move(body)));
    }
    ~LoadingCover() { WrapErrors(LoadingScreen::Hide()); }
    LoadingCover(const LoadingCover&) = delete;
};

/// Shows the loading screen until the work is complete.
template <class T>
platform::Task<T> WithLoadingScreen(platform::Task<T> work, std::string title = {}, std::string body = {}) {
    const LoadingCover cover(std::move(title), std::move(body));
    co_return co_await work;
}

} // namespace client
