// Turns compact layout sources into the layouts that the game loads: docs/layouts.md.
#include "Arrange.h"
#include "Looks.h"
#include "engine/Director.h"
#include "engine/DrawNodes.h"
#include "engine/Files.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "engine/Text.h"

using engine::Files;

namespace {

const char* const kUsage =
    "layoutc [--styles FILE] [--package DIR] [--binary] [--table FILE] [--pictures DIR [--frames]] --out DIR "
    "SOURCE.ui...\n"
    "  --styles    words that the sources share\n"
    "  --package   the resource package: sizes of pictures and letters come from there\n"
    "  --binary    writes .LayoutBin instead of .LayoutJson\n"
    "  --table     writes the game's table of windows, a row for each source\n"
    "  --pictures  writes a picture of every window as well\n"
    "  --frames    shows the edges and names of all widgets in these pictures\n";

// Cuts off the folder and the last ending: "ui/BagWindow.ui" gives "BagWindow". Without a slash,
// npos + 1 wraps to 0 and the search starts at the first character; without a dot the whole name
// stays.
std::string stem(const std::string& path) {
    std::string name = path.substr(path.rfind('/') + 1);
    return name.substr(0, name.rfind('.'));
}

std::string asFolder(const char* path) {
    return std::string(path) + "/";
}

std::string absolute(const std::string& path) {
    // realpath answers null for a path that does not exist, such as a table still to be written,
    // and the path then stays as given. Otherwise it allocates the result, hence the free, which
    // takes null as well.
    char* full = realpath(path.c_str(), nullptr);
    std::string result = full ? full : path;
    std::free(full);
    return result;
}

// What the engine says about the finished layout counts as an error of its source.
bool check(const std::string& layout, const std::string& source, layoutc::Messages& messages,
           engine::Widget*& widget) {
    std::vector<std::string> said;
    // The sink holds a reference to the local list, so it has to be replaced before this function
    // returns.
    engine::setLogSink([&](const std::string& line) { said.push_back(line); });
    widget = engine::layout::loadFromBytes(layout, stem(source) + ".LayoutJson");
    engine::setLogSink({});
    // A widget alone is not enough: a single logged line fails the source even if loading
    // succeeded.
    if (widget && said.empty()) return true;
    messages.error(source, 1, "the engine does not take the layout as it is: see above");
    return false;
}

// Layouts with other names belong to boxes and bars, which code loads by itself.
bool isWindow(const std::string& name) {
    const std::string ending = "Window";
    // The sizes are compared first, since the subtraction would wrap around for a name shorter
    // than the ending.
    return name.size() >= ending.size() &&
           name.compare(name.size() - ending.size(), ending.size(), ending) == 0;
}

// The row of a window in the table that the game reads: the order among the windows is the z of its first
// line. Without one, pop-ups lie over screens.
std::string tableRow(int number, const std::string& name, const std::string& ending,
                     const layoutc::Item& root) {
    bool isPopup = std::string(root.kind->name) == "popup";
    // For a pop-up the z is looked up in its first child, so a root of that kind must have one.
    const auto& properties = (isPopup ? root.children[0] : root).look.properties;
    auto z = properties.find("z");
    std::string order = z != properties.end() ? z->second : isPopup ? "10" : "0";
    // These are the seventeen columns of the header in main, and both must change together. A
    // pop-up BagWindow without a z that comes second starts with 2, BagWindow, 0, 10.
    return std::to_string(number) + "\t" + name + "\t0\t" + order + "\t0\t0\t0\t\t-\tql_resource/ui/" + name +
           ending + "\t" + name + "\t\t\t\t\t\t\r\n";
}

// Walks down from the node and adds all frames and names to the target, in world coordinates. The
// target must not be a node of the walked tree, or its list of children would grow while the loop
// reads it.
void addFrames(engine::Node* node, engine::Node* target) {
    engine::Vec2 corner = node->toWorld({});
    engine::Size size = node->getContentSize();
    engine::Vec2 opposite = node->toWorld({size.width, size.height});
    auto* frame = engine::DrawNode::create();
    const engine::Vec2 corners[] = {corner, {opposite.x, corner.y}, opposite, {corner.x, opposite.y}, corner};
    for (int i = 0; i < 4; ++i)
        frame->line(corners[i], corners[i + 1], 1, {0.4f, 1, 0.6f, 0.8f});
    target->addChild(frame);
    auto* name = engine::Text::create(node->getName(), "", 11);
    name->setAnchorPoint({0, 1});
    name->setPosition({corner.x + 2, opposite.y});
    name->setColor({120, 255, 150});
    target->addChild(name);
    // A child that is no widget is passed over together with everything below it.
    for (const engine::Ref<engine::Node>& child : node->getChildren())
        if (dynamic_cast<engine::Widget*>(child.get())) addFrames(child, target);
}

bool takePicture(engine::Widget* widget, const std::string& file, bool frames) {
    engine::Director& director = engine::Director::get();
    // The first picture opens the view, and later ones use it again.
    if (!director.getView() && !director.openView("layoutc")) return false;
    engine::Node* scene = engine::Node::create();
    scene->addChild(widget);
    if (frames) addFrames(widget, scene);
    director.runScene(scene);
    // capture is told no scene, so the scene has to be running and stepped once before the picture
    // is taken.
    director.step(0.01f);
    return director.capture(file);
}

}  // namespace

// Returns 2 for a command line that makes no sense, 1 when a folder, a source or an output failed,
// and 0 otherwise. A bad source does not keep the others from being compiled.
int main(int count, char** arguments) {
    layoutc::Messages messages;
    std::string styleFile, out, pictures, tableFile;
    std::vector<std::string> sources;
    bool binary = false, frames = false;
    Files::get().alsoReadFrom("/");
    for (int i = 1; i < count; ++i) {
        std::string word = arguments[i];
        if (word == "--binary") {
            binary = true;
        } else if (word == "--frames") {
            frames = true;
        } else if (word.compare(0, 2, "--") != 0) {
            sources.push_back(word);
        } else if (i + 1 == count) {
            // An option that needs a value stands last. Without sources the check below prints the
            // usage and returns 2.
            sources.clear();
        } else if (word == "--styles") {
            styleFile = arguments[++i];
        } else if (word == "--package") {
            Files::get().setPackageRoot(absolute(arguments[++i]));
        } else if (word == "--out") {
            out = asFolder(arguments[++i]);
        } else if (word == "--table") {
            tableFile = arguments[++i];
        } else if (word == "--pictures") {
            pictures = asFolder(arguments[++i]);
        } else {
            sources.clear();
            // Stops here because later words could fill the list of sources again and hide the
            // unknown option.
            break;
        }
    }
    if (sources.empty() || out.empty()) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    for (const std::string& folder : {out, pictures}) {
        if (folder.empty() || Files::makeFolder(folder)) continue;
        std::fprintf(stderr, "%s: the folder cannot be made\n", folder.c_str());
        return 1;
    }

    layoutc::Styles styles;
    if (!styleFile.empty()) {
        // Faults of the styles go to the common messages: the sources are still compiled, but the
        // exit code becomes 1.
        if (auto text = Files::get().read(absolute(styleFile)))
            styles = layoutc::readStyles(*text, styleFile, messages);
        else
            messages.error(styleFile, 1, "the file cannot be read");
    }
    std::string table =
        "row\tname\tflag\torder\tnumber\tflag\tnot used\treason\ttext\tlayout\tpacked name\tbackground "
        "sheet\t"
        "unload\tsheet\tunload\tkept frames\ttext\r\n";
    const std::string ending = binary ? ".LayoutBin" : ".LayoutJson";
    int windows = 0;
    for (const std::string& source : sources) {
        auto text = Files::get().read(absolute(source));
        if (!text) {
            messages.error(source, 1, "the file cannot be read");
            continue;
        }
        // Each source gets messages of its own, so that an error in one does not stop the steps
        // for the next.
        layoutc::Messages own;
        layoutc::Item root = layoutc::readSource(*text, source, styles, own);
        std::string layout;
        if (!own.failed()) {
            layoutc::arrange(root, source, own);
            layoutc::checkLooks(root, source, own);
            layout = layoutc::write(root, source, own);
        }
        engine::Widget* widget = nullptr;
        // When a step has failed, the engine is not asked at all, as the layout may be empty or
        // incomplete.
        if (own.failed() || !check(layout, source, own, widget)) {
            messages.fail();
            continue;
        }
        // The number goes up only for windows that passed the check, so a failed source leaves no
        // gap in the rows.
        if (isWindow(stem(source))) table += tableRow(++windows, stem(source), ending, root);
        std::string target = out + stem(source) + ending;
        if (!Files::write(target, binary ? engine::layout::toBinary(layout, source) : layout))
            messages.error(target, 1, "the file cannot be written");
        if (!pictures.empty() && !takePicture(widget, pictures + stem(source) + ".png", frames))
            messages.error(source, 1, "no picture could be taken");
        engine::drainPool();
    }
    // The table is written even if sources failed; their rows are then absent from it.
    if (!tableFile.empty() && !Files::write(absolute(tableFile), table))
        messages.error(tableFile, 1, "the table cannot be written");
    return messages.failed() ? 1 : 0;
}
