#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Geometry.h"

// What the tutorials show, as guidetable.json describes it. Points are design points; -1 stands for none.

struct GuideStep {
    // A tap anywhere leads on. Otherwise only the highlighted widget can be touched, and what it does leads
    // on.
    bool clickAnywhere = false;

    engine::Color4F maskColor{0, 0, 0, 0.5f};
    std::string holePicture;  // erases the mask where it is opaque
    struct Highlight {
        int x = -1, y = -1;  // the middle
        int width = -1, height = -1;
        float rotation = 0;
    } highlight;
    // The hole lies over this widget instead, wherever it stands: its name, behind those of widgets around it
    // where the name alone is not enough.
    std::vector<std::string> widget;

    struct Place {
        int x = -1, y = -1;
    };
    std::string picture;
    Place picturePlace;

    // Who speaks. The player's own hero has two portraits and two voices.
    bool isPlayer = false;
    std::string portrait = "-1";  // "-1": nobody
    std::string malePortrait, femalePortrait;
    Place portraitPlace{0, 0};
    bool isPortraitMirrored = false;
    std::string namePlate;
    Place namePlatePlace{0, 0};
    std::string speaker;

    int pointerEffect = -1;
    Place pointerPlace;
    float pointerRotation = 0;
    std::string girlAnimation;  // of the girl who explains when nobody else speaks

    std::string dialogue;
    Place dialoguePlace;  // its upper left corner
    int dialogueWidth = -1;
    int sound = -1, maleSound = -1, femaleSound = -1;

    std::string notification;  // posted when the step appears
};

struct Guide {
    int next = -1;           // starts when this one is finished
    int nextAfterSkip = -1;  // starts when it is skipped
    bool canSkip = false;
    std::vector<int> mustBePassed, mustNotBePassed;  // before it can start
    std::vector<int> passedBySkip;                   // are skipped with it
    std::vector<GuideStep> steps;
};

// By the type of the guide, 1 to 75. Empty, with a line in the log, when the text is no JSON; values of a
// wrong kind count as absent.
std::map<int, Guide> parseGuideTable(const std::string& json);
