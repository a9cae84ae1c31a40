#pragma once

#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Files.h"
#include "engine/Node.h"
#include "engine/Renderer.h"
#include "engine/View.h"
#include "tests/TestPaths.h"

// For tests that look at what is drawn: an empty scene of 1136 x 640 points on as many pixels, a resource
// folder of its own, and the colours that a player would see.
struct Screen : testing::Test {
    std::string root = std::string(testpaths::kOutput) + "/" +
                       testing::UnitTest::GetInstance()->current_test_info()->name() + "/";
    engine::Driver player;
    engine::Node* scene = engine::Director::get().getScene();
    std::vector<uint8_t> pixels;

    Screen() {
        engine::Files::removeTree(root);
        engine::Files::makeFolder(root);
        engine::Files::get().setSearchPaths({});
        engine::Files::get().setPackageRoot(root);
        engine::TextureCache::get().clear();
        engine::SpriteFrames::get().clear();
        EXPECT_TRUE(engine::Director::get().openView("test"));
    }

    // Draws the scene as it stands and keeps the picture for at().
    void draw(engine::Color4F background = {0, 0, 0, 1}) {
        engine::Renderer& renderer = engine::Director::get().renderer();
        renderer.beginFrame({0, 0, 1136, 640}, {1136, 640}, background);
        scene->visit(renderer);
        renderer.endFrame();
        pixels = renderer.readPixels(1136, 640);
    }
    // The colour of the pixel whose lower left corner is this point.
    engine::Color4B at(int x, int y) const {
        const uint8_t* p = &pixels[(size_t(639 - y) * 1136 + size_t(x)) * 4];
        return {p[0], p[1], p[2], p[3]};
    }
    // One letter for each clear colour, "?" for mixtures: rows of a small picture can be written as text.
    char letter(int x, int y) const {
        engine::Color4B c = at(x, y);
        const struct {
            char letter;
            int r, g, b;
        } known[] = {{'.', 0, 0, 0},     {'r', 255, 0, 0},     {'g', 0, 255, 0},   {'b', 0, 0, 255},
                     {'y', 255, 255, 0}, {'w', 255, 255, 255}, {'c', 0, 255, 255}, {'m', 255, 0, 255}};
        for (const auto& k : known)
            if (std::abs(c.r - k.r) < 12 && std::abs(c.g - k.g) < 12 && std::abs(c.b - k.b) < 12)
                return k.letter;
        return '?';
    }
    // Letters at these points, in order.
    std::string letters(const std::vector<engine::Vec2>& points) const {
        std::string text;
        for (engine::Vec2 point : points)
            text += letter(int(point.x), int(point.y));
        return text;
    }
    void capture(const std::string& name) const { engine::writePng(root + name, 1136, 640, pixels); }

    // A picture from letters as above, "-" for transparent; each becomes `scale` x `scale` pixels.
    void writePicture(const std::string& name, const std::vector<std::string>& rows, int scale = 1) const {
        int width = int(rows[0].size()) * scale, height = int(rows.size()) * scale;
        std::vector<uint8_t> rgba;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                char c = rows[size_t(y / scale)][size_t(x / scale)];
                auto has = [c](const char* letters) { return uint8_t(std::strchr(letters, c) ? 255 : 0); };
                rgba.insert(rgba.end(), {has("rywm"), has("gywc"), has("bwcm"), uint8_t(c == '-' ? 0 : 255)});
            }
        ASSERT_TRUE(engine::writePng(root + name, width, height, rgba));
    }
};
