/*
 * Turns the text of the guide table into a map from type to Guide. parseGuideTable looks up each
 * known name in the root object and takes the type from its place in kTypes; readGuide then
 * collects the numbered steps, and readStep fills each of them. The read overloads change a field
 * only when the text has something for it, so the defaults declared in Guide and GuideStep stand
 * for what is absent. Names that kTypes doesn't have are ignored.
 */
#include "ui/GuideTable.h"

#include <rapidjson/error/en.h>

#include "engine/Json.h"
#include "engine/Log.h"

using engine::json::Value;

namespace {

// The type of a guide is its place in this list, counted from 1.
const char* const kTypes[] = {
    "GUIDE_TYPE_STORY",
    "GUIDE_TYPE_GOJOURNEY",
    "GUIDE_TYPE_BATTLEMOVE",
    "GUIDE_TYPE_BATTLESKILL1",
    "GUIDE_TYPE_BATTLESKILL2",
    "GUIDE_TYPE_BATTLESKILL3",
    "GUIDE_TYPE_BATTLESKILL4",
    "GUIDE_TYPE_BATTLESKILL5",
    "GUIDE_TYPE_HEROCALL",
    "GUIDE_TYPE_HEROCALLLATER",
    "GUIDE_TYPE_HEROGOCAMP",
    "GUIDE_TYPE_HEROGOCAMPLATER",
    "GUIDE_TYPE_HEROLEVELUP",
    "GUIDE_TYPE_HEROLEVELUPLATER",
    "GUIDE_TYPE_READYBATTLESTRATEGY",
    "GUIDE_TYPE_BATTLESTRATEGY",
    "GUIDE_TYPE_SIGN",
    "GUIDE_TYPE_SIGNLATER",
    "GUIDE_TYPE_SKILLLEVELUP",
    "GUIDE_TYPE_SKILLLEVELUPLATER",
    "GUIDE_TYPE_AGAINGOJOURNEY",
    "GUIDE_TYPE_ACHIEVE",
    "GUIDE_TYPE_ACHIEVELATER",
    "GUIDE_TYPE_ACHIEVELATERGOJOURNEY",
    "GUIDE_TYPE_ONLINEGIFT",
    "GUIDE_TYPE_OPENSEVERGIFT",
    "GUIDE_TYPE_HEROEQUIP",
    "GUIDE_TYPE_EQUIPLEVELUP",
    "GUIDE_TYPE_EQUIPLEVELUPLATER",
    "GUIDE_TYPE_EQUIPLEVELUPGOJOURNEY",
    "GUIDE_TYPE_GETBATTLEBOX",
    "GUIDE_TYPE_MISSION",
    "GUIDE_TYPE_MISSIONLATER",
    "GUIDE_TYPE_MISSIONLATERHEROGOCAMP",
    "GUIDE_TYPE_MISSIONLATERHEROGOCAMPLATER",
    "GUIDE_TYPE_MISSIONLATERHEROLEVELUP",
    "GUIDE_TYPE_DEFENDHOME",
    "GUIDE_TYPE_AGAINHEROGOCAMP",
    "GUIDE_TYPE_AGAINHEROGOCAMPLATER",
    "GUIDE_TYPE_DEFENDHOMEBATTLE",
    "GUIDE_TYPE_LEVELGIFT",
    "GUIDE_TYPE_TRIAL",
    "GUIDE_TYPE_TRIALSHAMO",
    "GUIDE_TYPE_TRIALJUFENG",
    "GUIDE_TYPE_EQUIPFORGE",
    "GUIDE_TYPE_FOURARRAY",
    "GUIDE_TYPE_ARENA",
    "GUIDE_TYPE_ELITEJOURNEY",
    "GUIDE_TYPE_HEROSTARLEVER",
    "GUIDE_TYPE_TRIALSHENHAI",
    "GUIDE_TYPE_HEROADVANCE",
    "GUIDE_TYPE_TEAMBOSS",
    "GUIDE_TYPE_TEAMBOSSUI",
    "GUIDE_TYPE_BEFOREEQUIPCOMPOSE",
    "GUIDE_TYPE_EQUIPCOMPOSE",
    "GUIDE_TYPE_HEROAWAKECHALLENGE",
    "GUIDE_TYPE_HEROAWAKEINFUSE",
    "GUIDE_TYPE_BEFOREHEROCOMPOSE",
    "GUIDE_TYPE_HEROCOMPOSE",
    "GUIDE_TYPE_FIVEARRAY",
    "GUIDE_TYPE_EXPEDITION",
    "GUIDE_TYPE_SPAR",
    "GUIDE_TYPE_EQUIPREFINE",
    "GUIDE_TYPE_STARTBATTLE1",
    "GUIDE_TYPE_STARTBATTLE2",
    "GUIDE_TYPE_STARTBATTLE3",
    "GUIDE_TYPE_STARTBATTLE4",
    "GUIDE_TYPE_AUTOBATTLE",
    "GUIDE_TYPE_PICKDIAMOND",
    "GUIDE_TYPE_PICKDIAMONDLATER",
    "GUIDE_TYPE_GOJOURNEY4",
    "GUIDE_TYPE_ARMYGROUP",
    "GUIDE_TYPE_WANTEDMISSION",
    "GUIDE_TYPE_CLONEINGTEAM",
    "GUIDE_TYPE_REWARDDOU",
};

// Each read leaves its target alone when the value is absent or of another kind.

const Value* member(const Value& object, const char* key) {
    // FindMember needs an object, so the callers check IsObject() before they pass a value on.
    auto found = object.FindMember(key);
    return found == object.MemberEnd() ? nullptr : &found->value;
}

void read(const Value& object, const char* key, int& value) {
    // A number written as 3.0 is no int to rapidjson and leaves the default.
    if (const Value* found = member(object, key); found && found->IsInt()) value = found->GetInt();
}

void read(const Value& object, const char* key, bool& value) {
    // Anything but a plain true gives false, the number 1 included. The fields read this way start
    // as false, so a wrong kind still has the effect of an absent value.
    if (const Value* found = member(object, key)) value = found->IsTrue();
}

void read(const Value& object, const char* key, float& value) {
    if (const Value* found = member(object, key)) engine::json::readNumber(*found, value);
}

void read(const Value& object, const char* key, std::string& value) {
    if (const Value* found = member(object, key); found && found->IsString())
        value = engine::json::toText(*found);
}

void read(const Value& object, const char* key, std::vector<int>& values) {
    const Value* found = member(object, key);
    // A single number outside a list counts as absent. Elements of another kind are dropped: [12,
    // "x", 14] gives 12 and 14.
    if (!found || !found->IsArray()) return;
    for (const Value& each : found->GetArray())
        if (each.IsInt()) values.push_back(each.GetInt());
}

void read(const Value& object, const char* key, std::vector<std::string>& values) {
    const Value* found = member(object, key);
    if (!found || !found->IsArray()) return;
    for (const Value& each : found->GetArray())
        if (each.IsString()) values.push_back(engine::json::toText(each));
}

// Points and rectangles are the first element of a list. Null without one.
const Value* firstOf(const Value& object, const char* key) {
    const Value* found = member(object, key);
    // Emptiness is checked before the first element is touched. An object that stands there
    // without the list around it isn't accepted.
    return found && found->IsArray() && !found->Empty() && (*found)[0].IsObject() ? &(*found)[0] : nullptr;
}

void read(const Value& object, const char* key, GuideStep::Place& place) {
    // The coordinates are independent: [{"x": 100}] sets x and leaves y at the default of that
    // place, which is 0 for portraits and name plates and -1 otherwise.
    const Value* found = firstOf(object, key);
    if (!found) return;
    read(*found, "x", place.x);
    read(*found, "y", place.y);
}

GuideStep readStep(const Value& object) {
    GuideStep step;
    read(object, "bClickAnyWhereToNext", step.clickAnywhere);
    // Stays uninitialized until readNumbers() succeeds, so it may be used only behind that check;
    // otherwise the half-transparent black remains.
    float color[4];
    if (const Value* mask = member(object, "colMask"); mask && engine::json::readNumbers(*mask, color, 4))
        step.maskColor = {color[0], color[1], color[2], color[3]};
    read(object, "szMaskTex", step.holePicture);
    if (const Value* rect = firstOf(object, "rcHightLightRect")) {
        read(*rect, "x", step.highlight.x);
        read(*rect, "y", step.highlight.y);
        read(*rect, "w", step.highlight.width);
        read(*rect, "h", step.highlight.height);
    }
    read(object, "fHightLightRotation", step.highlight.rotation);
    read(object, "szWidget", step.widget);
    read(object, "szPic", step.picture);
    read(object, "ptPic", step.picturePlace);

    read(object, "bRole", step.isPlayer);
    read(object, "szHeroIconPic", step.portrait);
    read(object, "szHeroIconPic_Nan", step.malePortrait);
    read(object, "szHeroIconPic_Nv", step.femalePortrait);
    read(object, "ptHeroIconPic", step.portraitPlace);
    // This flag is a number in the table, unlike the others. A true here would be no int and would
    // leave the portrait unmirrored.
    int mirrored = 0;
    read(object, "bHeroIconPicFlip", mirrored);
    step.isPortraitMirrored = mirrored != 0;
    read(object, "szHeroNameBg", step.namePlate);
    read(object, "ptHeroNameBg", step.namePlatePlace);
    read(object, "szHeroName", step.speaker);

    read(object, "nAniId", step.pointerEffect);
    read(object, "ptAni", step.pointerPlace);
    read(object, "fAniRotation", step.pointerRotation);
    read(object, "szAniName", step.girlAnimation);

    read(object, "szDialogue", step.dialogue);
    read(object, "rcDialogueRect", step.dialoguePlace);
    // The place above has taken x and y from the same rectangle. Its height isn't read, as the
    // window gives the text a fixed one.
    if (const Value* rect = firstOf(object, "rcDialogueRect")) read(*rect, "w", step.dialogueWidth);
    read(object, "nSound", step.sound);
    read(object, "nSound_Nan", step.maleSound);
    read(object, "nSound_Nv", step.femaleSound);
    read(object, "event", step.notification);
    return step;
}

Guide readGuide(const Value& object) {
    Guide guide;
    read(object, "NextGuideType", guide.next);
    read(object, "SkipTriggerNextGuideType", guide.nextAfterSkip);
    read(object, "CanSkip", guide.canSkip);
    read(object, "MustPassedGuideType", guide.mustBePassed);
    read(object, "MustNotPassedGuideType", guide.mustNotBePassed);
    read(object, "SkipTriggerSkipGuideType", guide.passedBySkip);
    int steps = 0;
    read(object, "StepNum", steps);
    // Steps are members of this object, so there can't be more of them than members. A StepNum of
    // 1000000 in an object of 12 members costs 12 lookups, and a negative one gives no steps.
    steps = std::min(steps, int(object.MemberCount()));
    // The keys are "1", "2" and so on, while the vector counts from 0. A missing key leaves no
    // gap: with "1" and "3" alone, the step "3" gets index 1.
    for (int i = 1; i <= steps; ++i)
        if (const Value* step = member(object, std::to_string(i).c_str()); step && step->IsObject())
            guide.steps.push_back(readStep(*step));
    return guide;
}

}  // namespace

std::map<int, Guide> parseGuideTable(const std::string& json) {
    std::map<int, Guide> guides;
    rapidjson::Document root;
    // The iterative parser keeps its state on the heap, so deep nesting in the text can't exhaust
    // the call stack.
    root.Parse<rapidjson::kParseIterativeFlag>(json.data(), json.size());
    if (root.HasParseError()) {
        engine::log("parseGuideDataError %s\n", rapidjson::GetParseError_En(root.GetParseError()));
        return guides;
    }
    // Valid JSON such as [] ends here without a line in the log.
    if (!root.IsObject()) return guides;
    int type = 0;
    for (const char* name : kTypes) {
        // Counts names that the table lacks as well: without GUIDE_TYPE_STORY,
        // GUIDE_TYPE_GOJOURNEY is still 2. New names belong at the end of kTypes, because
        // GuideSystem relies on numbers such as 3 to 8 and 64 to 67.
        ++type;
        const Value* guide = member(root, name);
        if (guide && guide->IsObject()) guides.emplace(type, readGuide(*guide));
    }
    return guides;
}
