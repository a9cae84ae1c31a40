#include "sample/server/Player.h"

extern const HandlerTable kSessionHandlers;
extern const HandlerTable kItemHandlers;
extern const HandlerTable kJourneyHandlers;

const Handler* findHandler(unsigned requestOpcode) {
    for (const HandlerTable* module : {&kSessionHandlers, &kItemHandlers, &kJourneyHandlers}) {
        auto found = module->find(requestOpcode);
        if (found != module->end()) return &found->second;
    }
    return nullptr;
}
