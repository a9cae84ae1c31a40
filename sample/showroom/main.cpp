// The show room: everything that the engine does, on a few pages. `showroom` opens a window; `showroom DIR`
// writes a picture of each page there.
#include <SDL.h>

#include "Room.h"
#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/DrawNodes.h"
#include "engine/Files.h"
#include "engine/Log.h"

using namespace engine;
using namespace showroom;

namespace {

// The place in this list is the number of the page: it orders the tabs, is what open() takes and
// begins the file name of the picture. For a page without a third entry play stays null, and
// writePages() only waits and takes the picture.
const Page kPages[] = {
    {"Pictures", fillPictures},      {"Texts", fillTexts},   {"Widgets", fillWidgets, playWidgets},
    {"Lists", fillLists, playLists}, {"Window", fillWindow}, {"Fighters", fillFighters, playFighters},
    {"Chat", fillChat, playChat},    {"Motion", fillMotion}, {"Effects", fillEffects, playEffects},
    {"Drawing", fillDrawing},
};
constexpr int kPageCount = int(std::size(kPages));

// Throws the old page away and builds the chosen one with its row of tabs. The Board ends with
// this call, so a fill function must not keep it for handlers or timers.
void open(int index) {
    Node* scene = Director::get().getScene();
    // The scale belongs to the scheduler and not to a page, so a speed that one page has set would
    // go on in the next.
    Director::get().scheduler().setTimeScale(1);
    scene->removeAllChildren();
    const Size size = Director::get().getVisibleSize();
    Node* page = ColorLayer::create({16, 30, 44, 255}, size.width, size.height);
    scene->addChild(page);
    Board board(page);
    kPages[index].fill(board);

    const float width = size.width / kPageCount;
    for (int i = 0; i < kPageCount; ++i) {
        Button* tab =
            Button::create(i == index ? "ql_resource/ui/style/tab-on.png" : "ql_resource/ui/style/tab.png");
        tab->setNineSlice(true, {20, 20, 20, 20});
        tab->setContentSize({width - 6, 44});
        tab->setPosition((float(i) + 0.5f) * width, 612);
        tab->setTitle(kPages[i].name);
        // open() removes the page that holds this very tab, so nothing may come after it here. i
        // is copied, because the loop is over long before a touch comes.
        tab->setTouchHandler([i](Widget*, TouchPhase phase) {
            if (phase == TouchPhase::Ended) open(i);
        });
        page->addChild(tab);
    }
}

bool start() {
    char* folder = SDL_GetBasePath();
    // SDL answers null when it cannot tell the folder; the path is then relative to the working
    // folder. The text is copied before SDL's own is freed.
    std::string files = std::string(folder ? folder : "") + "showroom-files";
    SDL_free(folder);
    Files::get().setPackageRoot(files);
    Files::get().setWritablePath(files);
    return Director::get().openView("Show room");
}

class ShowRoom : public Application {
public:
    bool applicationDidFinishLaunching() override {
        if (!start()) return false;
        // open() fills the Director's scene, so there has to be one first.
        Director::get().runScene(Node::create());
        open(0);
        return true;
    }
};

// Plays each page like a player and takes a picture. Whatever the engine complains about is a fault.
int writePages(const std::string& folder) {
    int faults = 0;
    setLogSink([&](const std::string&) { ++faults; });
    // SDL reads this when its video starts, so it has to be set before start().
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    if (!Files::makeFolder(folder) || !start()) return 1;
    Driver player(1.0f / 30);
    // Seeded once for all pages: what a page draws from these numbers also depends on how many the
    // pages before it have used.
    srand48(1);
    for (int i = 0; i < kPageCount; ++i) {
        open(i);
        player.wait(1);
        if (kPages[i].play) kPages[i].play(player);
        std::string file = folder + "/" + std::to_string(i) + "-" + kPages[i].name + ".png";
        if (!player.capture(file)) return 1;
        std::printf("%s\n", file.c_str());
    }
    // Complaints do not stop the pictures; they turn the exit code into 1 at the end.
    return faults > 0;
}

}  // namespace

int main(int count, char** arguments) {
    if (count > 1) return writePages(arguments[1]);
    ShowRoom room;
    return room.run();
}
