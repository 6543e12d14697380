#include "main/Gallery.h"

#include "game/Game.h"
#include "platform/core/Files.h"
#include "platform/core/TestDate.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Window.h"
#include "platform/scene/Engine.h"
#include "ui/Sample.h"

using namespace platform;

namespace {

void Write(const std::filesystem::path& file, const Bitmap& picture) {
    std::filesystem::create_directories(file.parent_path());
    if (const int error = ReplaceFile(file, picture.ToPng()))
        throw std::runtime_error(fmt::format("cannot write {}: {}", file.string(), std::strerror(error)));
}

std::shared_ptr<Bitmap> Read(const std::filesystem::path& file) {
    const auto bytes = ReadFile(file);
    if (!bytes) throw std::runtime_error(bytes.error());
    auto picture = Bitmap::Decode(*bytes);
    if (!picture) throw std::runtime_error(fmt::format("{}: {}", file.string(), picture.error()));
    return *picture;
}

std::set<std::filesystem::path> PicturesIn(const std::filesystem::path& folder) {
    std::set<std::filesystem::path> found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".png") found.insert(entry.path().lexically_relative(folder));
    return found;
}

/// Draws `before` on the left, `after` on the right, and between them the differences in red.
std::shared_ptr<Bitmap> SideBySide(const Bitmap& before, const Bitmap& after) {
    const int width = std::max(before.Width(), after.Width()), height = std::max(before.Height(), after.Height());
    auto sheet = std::make_shared<Bitmap>(3 * width, height);
    const auto pixels = sheet->Edit();
    const auto pixelAt = [](const Bitmap& picture, int x, int y) {
        return x < picture.Width() && y < picture.Height() ? picture.Pixels()[std::size_t(y * picture.Width() + x)] : 0;
    };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            std::uint32_t* pixel = &pixels[std::size_t(3 * width * y + x)];
            pixel[0] = pixelAt(before, x, y);
            pixel[2 * width] = pixelAt(after, x, y);
            pixel[width] = pixel[0] == pixel[2 * width] ? 0xFF000000 | (pixel[0] >> 2 & 0x3F3F3F) : 0xFFFF3020;
        }
    return sheet;
}

} // namespace

void TakeGallery(Engine& engine, const std::filesystem::path& folder, std::span<const std::string> names,
                 std::optional<Vec2> laterScreen) {
    std::vector<const client::Sample*> samples;
    for (const std::string& name : names) {
        const auto found = client::Samples::Find(name);
        if (found.empty()) throw std::runtime_error(fmt::format("there is no sample named {}", name));
        samples.insert(samples.end(), found.begin(), found.end());
    }
    if (names.empty()) samples = client::Samples::All();
    client::StartGame(engine);
    const Vec2 screen = engine.ScreenSize();
    for (const client::Sample* sample : samples) {
        engine.SetScreenSize(screen);
        SetTestDate(TestNoon); // a fixed date, so that unchanged dialogs look the same on any day
        client::OpenSample(engine, *sample);
        if (!engine.RunUntilIdle(Seconds(20))) fmt::print("{} is still animating after 20 seconds\n", sample->name);
        if (laterScreen) {
            engine.SetScreenSize(*laterScreen);
            for (int frame = 0; frame < 4; ++frame) engine.Step(); // some content adapts a few frames later
            engine.RunUntilIdle(Seconds(20));
        }
        Write(folder / (sample->name + ".png"), *TakePicture(int(engine.ScreenSize().x / 2)));
    }
}

bool CompareGalleries(const std::filesystem::path& before, const std::filesystem::path& after) {
    const auto oldNames = PicturesIn(before), newNames = PicturesIn(after);
    std::set<std::filesystem::path> all = oldNames;
    all.insert(newNames.begin(), newNames.end());
    const std::filesystem::path sheets = after.string() + "-changes";
    int changes = 0;
    for (const auto& name : all) {
        const char* change = !oldNames.contains(name) ? "new" : !newNames.contains(name) ? "gone" : nullptr;
        if (!change) {
            const auto first = Read(before / name), second = Read(after / name);
            if (std::ranges::equal(first->Pixels(), second->Pixels())) continue;
            Write(sheets / name, *SideBySide(*first, *second));
            change = "changed";
        }
        fmt::print("{:8}{}\n", change, name.string());
        ++changes;
    }
    fmt::print("{} of {} differ{}\n", changes, all.size(), changes ? ": see " + sheets.string() : "");
    return changes == 0;
}
