#include "platform/draw/Texture.h"
#include "platform/draw/RasterBudget.h"
#include "platform/draw/Renderer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <malloc.h>
#include <SDL_image.h>

using namespace platform;

namespace {

constexpr Colour red{1, 0, 0, 1}, blue{0, 0, 1, 1};

std::string Hex(const Bitmap& bitmap, int x, int y) { return bitmap.At(x, y).ToHex(); }

Quad Rectangle(std::shared_ptr<const Bitmap> bitmap, Rect bounds, Colour colour = white, int clip = -1) {
    return {std::move(bitmap),
            {{{{bounds.x, bounds.y}, {0, 0}},
              {{bounds.Right(), bounds.y}, {1, 0}},
              {{bounds.Right(), bounds.Top()}, {1, 1}},
              {{bounds.x, bounds.Top()}, {0, 1}}}},
            colour,
            clip};
}

TEST(BitmapTest, PngKeepsColoursAndOpacity) {
    Bitmap bitmap(3, 2);
    bitmap.Fill({1, .2f, 0, .6f});
    const auto decoded = Bitmap::Decode(bitmap.ToPng());
    ASSERT_TRUE(decoded) << decoded.error();
    EXPECT_EQ((*decoded)->Width(), 3);
    EXPECT_NEAR((*decoded)->At(2, 1).g, .2f, .01f);
    EXPECT_NEAR((*decoded)->At(2, 1).a, .6f, .01f);
}

TEST(BitmapTest, DecodesBaselineAndProgressiveJpegs) {
    SDL_Surface* photo = SDL_CreateRGBSurfaceWithFormat(0, 30, 20, 24, SDL_PIXELFORMAT_RGB24);
    SDL_FillRect(photo, nullptr, SDL_MapRGB(photo->format, 0, 0, 255));
    const SDL_Rect corner{0, 0, 10, 10};
    SDL_FillRect(photo, &corner, SDL_MapRGB(photo->format, 255, 0, 0));
    std::string jpeg(10'000, '\0');
    SDL_RWops* to = SDL_RWFromMem(jpeg.data(), int(jpeg.size()));
    IMG_SaveJPG_RW(photo, to, 0, 95);
    jpeg.resize(size_t(SDL_RWtell(to)));
    SDL_RWclose(to);
    SDL_FreeSurface(photo);
    const auto decoded = Bitmap::Decode(jpeg);
    ASSERT_TRUE(decoded) << decoded.error();
    EXPECT_EQ((*decoded)->Width(), 30);
    EXPECT_EQ((*decoded)->Height(), 20);
    EXPECT_GT((*decoded)->At(20, 15).b, .95f);

    using namespace std::string_literals;
    jpeg.insert(2, "\xff\xe1\0\x22"
                   "Exif\0\0MM\0*\0\0\0\x08\0\1\1\x12\0\3\0\0\0\1\0\6\0\0\0\0\0\0"s);
    const auto portrait = Bitmap::Decode(jpeg);
    ASSERT_TRUE(portrait) << portrait.error();
    EXPECT_EQ((*portrait)->Width(), 20) << "the EXIF orientation is applied";
    EXPECT_GT((*portrait)->At(16, 3).r, .9f);
    EXPECT_LT((*portrait)->At(3, 26).r, .1f);

    // A grey picture of 8 x 4 pixels, as a progressive JPEG.
    const std::string headers = "\xff\xd8\xff\xdb\0\x43\0"s + std::string(64, '\1') +
                                "\xff\xc2\0\x0b\x08\0\x04\0\x08\1\1\x11\0\xff\xc4\0\x14\0\1"s + std::string(16, '\0');
    const std::string scan = "\xff\xda\0\x08\1\1\0\0\0\0\x7f"s;
    std::string manyScans;
    for (int i = 0; i < 200; ++i) manyScans += scan;
    // The data after the end marker must be ignored: phones may append a video to a photo.
    const auto progressive = Bitmap::Decode(headers + scan + "\xff\xd9" + manyScans);
    ASSERT_TRUE(progressive) << progressive.error();
    EXPECT_EQ((*progressive)->Width(), 8);
    EXPECT_EQ((*progressive)->Height(), 4);
    EXPECT_NEAR((*progressive)->At(7, 3).r, .5f, .01f);
    EXPECT_FALSE(Bitmap::Decode(headers + manyScans + "\xff\xd9"))
        << "too many progressive scans would take minutes to decode";
}

TEST(BitmapTest, RejectsBrokenOrTooLargePictures) {
    std::string png = Bitmap(4, 4).ToPng(), huge = png;
    huge[18] = 0x20, huge[19] = 1; // the header claims a width of 8193 pixels
    using namespace std::string_literals;
    std::string twoSizes = png; // inserts another chunk before the header, with data that look like a size of 1 x 1
    twoSizes.insert(8, "\0\0\0\x08quIt\0\0\0\1\0\0\0\1\xce\xc8\x52\xd0"s);
    const std::string truncatedInText = png.substr(0, 33) + "\0\0\0\x09tEXta"s; // the decoder would loop for ever
    const std::string cases[] = {"",   "text",   png.substr(0, 20), png.substr(0, 40),
                                 huge, twoSizes, truncatedInText,   "\xff\xd8\xff\xe0"};
    for (const std::string& bytes : cases) EXPECT_FALSE(Bitmap::Decode(bytes)) << bytes.size() << " bytes";
    EXPECT_EQ(Bitmap::Decode(huge).error(), "8193 x 4 pixels are out of bounds")
        << "the size is checked before decoding";
}

TEST(TextureTest, RasterisesSvgsAtEachScaleAndReadsTheirBorders) {
    const auto texture = Texture::FromSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10"
        data-borders="4,3,4,5" data-overhang="0,0,0,2"><rect width="10" height="10" fill="#f00"/></svg>)");
    ASSERT_TRUE(texture) << texture.error();
    EXPECT_EQ((*texture)->Size(), Vec2(20, 10));
    EXPECT_EQ(Sprite(*texture).borders, (Padding{4, 3, 4, 5}));
    EXPECT_EQ(Sprite(*texture).Size(), Vec2(20, 8)) << "the overhang does not count";
    const auto large = (*texture)->At(3);
    EXPECT_EQ(large->Width(), 60);
    EXPECT_EQ(large->At(28, 15), red);
    EXPECT_EQ(large->At(32, 15).a, 0);
    EXPECT_EQ((*texture)->At(3), large) << "each size is rasterised once and cached";
    EXPECT_FALSE(Texture::FromSvg("<svg"));
    EXPECT_FALSE(Texture::FromSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9" data-borders="5"/>)"))
        << "borders wider than the picture";
}

TEST(TextureTest, LateDrawingsAppearInTheNextFrame) {
    const auto picture = *Texture::FromSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">
        <rect width="9" height="9" fill="#f00"/></svg>)");
    const auto whileThreadIsBusy = [](auto check) {
        std::promise<void> done;
        RasterBudget::RasteriseInBackground([finished = done.get_future()] { finished.wait(); });
        const RasterBudget noTime({});
        check();
        done.set_value();
    };
    const auto inNextFrame = [&](float scale) {
        const RasterBudget enoughTime(std::chrono::minutes(1));
        return picture->At(scale);
    };
    whileThreadIsBusy([&] { EXPECT_EQ(picture->At(1)->At(0, 0).a, 0); });
    const auto small = inNextFrame(1);
    EXPECT_EQ(small->At(8, 8), red);
    whileThreadIsBusy([&] {
        EXPECT_EQ(picture->At(2), small) << "until the new size is ready, an existing one is shown";
        EXPECT_EQ(picture->At(3), small);
    });
    EXPECT_EQ(inNextFrame(2)->Width(), 18);
    EXPECT_EQ(inNextFrame(3)->Width(), 27);
}

/// If the cache dropped bitmaps that are still shown, they would be redrawn in every frame.
TEST(TextureTest, BitmapsInUseStayCached) {
    const auto picture = *Texture::FromSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>)");
    std::vector<std::shared_ptr<const Bitmap>> shown;
    for (int scale = 1; scale <= 40; ++scale) shown.push_back(picture->At(float(scale)));
    for (int scale = 1; scale <= 40; ++scale) EXPECT_EQ(picture->At(float(scale)), shown[std::size_t(scale) - 1]);
    const std::weak_ptr first = shown.front();
    shown.clear();
    picture->At(41);
    EXPECT_TRUE(first.expired()) << "sizes that are no longer shown are freed";
}

TEST(TextureTest, NarrowDrawingsFillTheirBitmapAtEachScale) {
    const auto texture = Texture::FromSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="16" height="512">
        <rect width="16" height="512" fill="#f00"/></svg>)");
    for (const float scale : {.5f, .8334f, 1.03f}) {
        const auto drawn = (*texture)->At(scale);
        EXPECT_EQ(drawn->At(0, 0), red) << scale;
        EXPECT_EQ(drawn->At(drawn->Width() - 1, drawn->Height() - 1), red) << scale;
    }
}

TEST(RendererTest, DrawsBackToFrontWithinClips) {
    auto pixels = std::make_shared<Bitmap>(2, 2);
    pixels->Fill(red);
    DrawList list{40, 40};
    list.clips = {{0, 0, 10, 40}};
    list.quads = {Rectangle(nullptr, {0, 0, 40, 40}, blue), Rectangle(pixels, {0, 0, 20, 20}, white, 0),
                  Rectangle(pixels, {20, 20, 20, 20}, {1, 1, 1, .5f})};
    Renderer renderer(40, 40);
    renderer.Draw(list);
    const auto picture = renderer.Picture();
    EXPECT_EQ(Hex(*picture, 5, 5), "FF0000");
    EXPECT_EQ(Hex(*picture, 15, 5), "0000FF") << "clipped";
    EXPECT_NEAR(picture->At(30, 30).r, .5f, .01f) << "half transparent";

    pixels->Fill({0, 1, 0, 1});
    renderer.Draw(list);
    EXPECT_EQ(Hex(*renderer.Picture(), 5, 5), "00FF00") << "changed pixels are uploaded again";
}

TEST(RendererTest, FreesTexturesOfDestroyedBitmaps) {
    Renderer renderer(8, 8);
    const auto memoryAfterManyFrames = [&] {
        for (int frame = 0; frame < 240; ++frame) {
            DrawList list{8, 8};
            list.quads = {Rectangle(std::make_shared<Bitmap>(60, 60), {0, 0, 8, 8})};
            renderer.Draw(list);
        }
        const auto used = mallinfo2();
        return used.uordblks + used.hblkhd;
    };
    const size_t before = memoryAfterManyFrames();
    EXPECT_LT(memoryAfterManyFrames(), before + (2 << 20));
}

TEST(RendererTest, BlursWhatLiesBelowAndKeepsAFrozenCopy) {
    DrawList list{64, 64};
    list.quads = {Rectangle(nullptr, {0, 0, 64, 64}, white), Rectangle(nullptr, {0, 0, 32, 64}, black),
                  Rectangle(nullptr, {0, 0, 8, 8}, red)};
    list.blurs = {{2, 4, {0, 0, 64, 64}, &list, false}};
    Renderer renderer(64, 64);
    renderer.Draw(list);
    const float edge = renderer.Picture()->At(31, 40).r;
    EXPECT_GT(edge, .15f);
    EXPECT_LT(edge, .85f);
    EXPECT_EQ(Hex(*renderer.Picture(), 4, 4), "FF0000") << "nodes above the blur stay sharp";

    list.quads[1] = Rectangle(nullptr, {0, 0, 64, 64}, blue);
    list.blurs[0].frozen = true;
    renderer.Draw(list);
    EXPECT_NEAR(renderer.Picture()->At(31, 40).r, edge, .01f);
}

} // namespace
