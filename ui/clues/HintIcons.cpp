#include "ui/clues/HintIcons.h"

#include "app/net/ImageCache.h"
#include "app/ServiceLocator.h"
#include "platform/draw/Pictures.h"

namespace client {

using namespace std::chrono_literals;
using platform::Task;

namespace {

constexpr size_t maxCachedImages = 18;
constexpr auto boardTimeout = 2000ms; // timeout for loading all pictures of a board
constexpr std::chrono::milliseconds firstRetryDelay = 1s, maxRetryDelay = 64s;

std::string GetIconPromiseKey(const std::string& icon, const std::string& locale) { return icon + "_" + locale; }

} // namespace

platform::Sprite ClueIcon(const std::string& icon) {
    const auto picture = icon.empty() ? std::unexpected("") : platform::FindPicture("Art/Clues/" + icon);
    return picture ? platform::Sprite(*picture) : platform::Sprite();
}

HintIcons::Image HintIcons::TryGetCachedIcon(const std::string& icon, const std::string& locale) const {
    const auto cachedIcon = std::ranges::find(cachedIcons, GetIconPromiseKey(icon, locale), &CachedIcon::key);
    return cachedIcon == cachedIcons.end() ? nullptr : cachedIcon->image;
}

void HintIcons::MoveCachedIconToFront(const std::string& key) {
    const auto cachedIcon = std::ranges::find(cachedIcons, key, &CachedIcon::key);
    if (cachedIcon != cachedIcons.end()) std::rotate(cachedIcons.begin(), cachedIcon, cachedIcon + 1);
}

void HintIcons::CacheIcon(const std::string& key, Image image) {
    for (size_t i = cachedIcons.size(); i-- > 0 && cachedIcons.size() >= maxCachedImages;)
        if (cachedIcons[i].image.use_count() == 1) cachedIcons.erase(cachedIcons.begin() + std::ptrdiff_t(i));
    cachedIcons.insert(cachedIcons.begin(), {key, std::move(image)});
}

Task<HintIcons::Image> HintIcons::GetIconAsync(std::string icon, std::string locale) {
    if (auto cachedIcon = TryGetCachedIcon(icon, locale)) co_return cachedIcon;
    const std::string key = GetIconPromiseKey(icon, locale);
    if (const auto running = iconLoadPromises.find(key); running != iconLoadPromises.end()) {
        const auto promise = running->second;
        co_return co_await promise;
    }
    auto promise = iconLoadPromises[key];
    Image image;
    if (const auto images = ServiceLocator::ImageCache)
        image = co_await images->LoadImage(GetPublishedImageUrl("Icons/" + locale, icon + ".png"));
    if (image) CacheIcon(key, image);
    iconLoadPromises.erase(key);
    promise.Resolve(image);
    co_return image;
}

Task<void> HintIcons::LoadHintIcons(const google::protobuf::RepeatedPtrField<game::QuibbletHint>& hints,
                                    const std::string& locale) {
    std::vector<std::string> missing;
    for (const auto& hint : hints) {
        if (hint.icon().empty() || ClueIcon(hint.icon())) continue;
        if (TryGetCachedIcon(hint.icon(), locale))
            MoveCachedIconToFront(GetIconPromiseKey(hint.icon(), locale));
        else
            missing.push_back(hint.icon());
    }
    return LoadIcons(std::move(missing), locale);
}

Task<void> HintIcons::LoadIcons(std::vector<std::string> icons, std::string locale) {
    if (icons.empty()) co_return;
    std::vector<Task<Image>> loads;
    for (const auto& icon : icons) loads.push_back(GetIconAsync(icon, locale));
    co_await EndsWithin(AllOf(std::move(loads)), boardTimeout);
}

void QuibbletsHintIcon::SetIcon(const std::string& icon, const std::string& locale) {
    platform::Object* const self = this;
    if (std::exchange(isLoading, false)) platform::CancelTasks({&self, 1});
    auto& image = *node->Get<platform::Image>();
    image.sprite = ClueIcon(icon);
    if (!icon.empty() && !image.sprite) WrapErrors(Load(icon, locale));
}

Task<void> QuibbletsHintIcon::Load(std::string icon, std::string locale) {
    isLoading = true;
    HintIcons::Image picture;
    for (auto retryDelay = firstRetryDelay; !picture; retryDelay = std::min(2 * retryDelay, maxRetryDelay)) {
        const auto icons = HintIcons::Current.lock();
        if (!icons) co_return;
        picture = co_await icons->GetIconAsync(icon, locale);
        if (!picture) co_await platform::Wait(retryDelay);
    }
    isLoading = false;
    node->Get<platform::Image>()->sprite = platform::Sprite(picture);
    loaded();
}

} // namespace client
