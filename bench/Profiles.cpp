// Measures a long list of friends, the cosmetics inventory and cropping a photo, without drawing.
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "cosmetics/CosmeticPrompts.h"
#include "platform/devices/SystemServices.h"
#include "platform/run/Driver.h"
#include "services/social/SocialManager.h"
#include "social/friends/PeopleList.h"
#include "state/Flags.h"
#include "ui/BaseScene.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>
#include <SDL_image.h>

namespace client {
namespace {

struct PlayedGame : RunningGame {
    PlayedGame() { game::IncTurnsCompletedForFeatures(*GameState::Player, 100); }
};

/// Scrolls quickly through a list of friends with avatars and frames.
void ScrollThousandFriends(benchmark::State& state) {
    PlayedGame game;
    const char* avatars[] = {"Owl", "Bear", "Cat", "Frog", "Panda", "Rabbit"};
    json::array friends;
    for (int i = 0; i < 1000; ++i)
        friends.push_back({{"PlayerId", 100 + i},
                           {"AppId", 1},
                           {"ScreenName", fmt::format("Player {}", i)},
                           {"Country", "US"},
                           {"AvatarUrl", fmt::format("Avatar:{}", avatars[i % 6])}});
    ServiceLocator::Social->AddFriends(&friends);
    WrapErrors(FriendsListDialog::Display("bench"));
    game.RunUntilIdle();
    const auto& list = *platform::Driver().Find("Contents")->Get<ScrollingListView>();
    double longest = 0;
    int frame = 0;
    for (auto _ : state) {
        list.Scroller->SetScrollPosition(float(++frame % 4000) * 40);
        const double time = LongestFrame(*game.engine, 1);
        if (frame > 100) longest = std::max(longest, time); // after 100 frames, all pictures are cached
    }
    state.counters["longest_ms"] = longest;
}
BENCHMARK(ScrollThousandFriends)->Iterations(2000)->Unit(benchmark::kMillisecond);

/// Opens the wardrobe. Its lists create only the rows that are visible, so the time does not depend on the number of
/// items.
void OpenCosmeticInventory(benchmark::State& state) {
    PlayedGame game;
    for (auto _ : state) {
        ShowCosmeticInventoryView("bench", "TILE");
        while (!ServiceLocator::UI->ActiveScene()->InputEnabled()) game.engine->Step();
        state.PauseTiming();
        game.RunUntilIdle();
        ServiceLocator::UI->ActiveScene()->GetActiveScreenView()->Back();
        game.RunUntilIdle();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenCosmeticInventory)->Unit(benchmark::kMillisecond);

/// Returns a JPEG file like that of a phone's camera: 12 megapixels with some noise.
std::string MakeCameraPhoto() {
    constexpr int width = 4000, height = 3000;
    std::vector<std::uint32_t> pixels(std::size_t(width) * height);
    for (std::size_t i = 0; i < pixels.size(); ++i) {
        const std::uint32_t grain = std::uint32_t(i * 2654435761u) >> 29, x = i % width / 16, y = i / width / 12;
        pixels[i] = ((x + grain) << 16 & 0xFF0000) | ((y + grain) << 8 & 0xFF00) | (128 + grain);
    }
    SDL_Surface* picture =
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGB888);
    std::string photo(20'000'000, 0);
    SDL_RWops* file = SDL_RWFromMem(photo.data(), int(photo.size()));
    IMG_SaveJPG_RW(picture, file, 0, 90);
    photo.resize(std::size_t(SDL_RWtell(file)));
    SDL_RWclose(file);
    SDL_FreeSurface(picture);
    return photo;
}

/// Measures cropping a photo to the square picture that is uploaded.
void PhotoToPicture(benchmark::State& state) {
    PlayedGame game;
    const std::string bytes = MakeCameraPhoto();
    for (auto _ : state) {
        auto cropped = platform::Devices::Get().systemServices.CropPicture(*platform::Bitmap::Decode(bytes), 256);
        while (!cropped.IsReady()) game.engine->Step();
        benchmark::DoNotOptimize(cropped.Result()->ToPng());
    }
}
BENCHMARK(PhotoToPicture)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace client
