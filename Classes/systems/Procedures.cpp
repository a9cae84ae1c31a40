/*
 * Keeps the procedure that was asked for apart from the one that is still on show. Requests change
 * only the first; the second is set separately and reads as the first while it is None.
 */
#include "systems/Procedures.h"

#include "engine/Log.h"
#include "systems/Requests.h"

static Procedure g_active = Procedure::None;
static Procedure g_running = Procedure::None;

void SetActiveProcedure(Procedure procedure) {
    if (procedure == Procedure::None || procedure == g_active) return;
    if (answersPoll())
        engine::log("The player stays where he is: the answer to a poll leads nowhere");
    else
        g_active = procedure;
}

Procedure GetActiveProcedure() {
    return g_active;
}

Procedure GetRunningProcedure() {
    return g_running == Procedure::None ? g_active : g_running;
}

void SetRunningProcedure(Procedure procedure) {
    g_running = procedure;
}
