#pragma once

#include <string>
#include <vector>

#include "base/Singleton.h"
#include "engine/Geometry.h"
#include "state/PlayerState.h"

// A place on the map of the corps war.
struct nodeDataStruct {
    struct edgeData {
        int m_nWayId = 0;
        int m_nFrom = 0;
        int m_nTo = 0;
        int m_nDistance = 0;
    };
    int m_nId = 0;
    int m_nFunctionType = 0;
    std::vector<edgeData> m_vecEdge;
    int m_nState = 0;  // other than 0 and 1: nobody passes, though a way can end there
    engine::Vec2 m_Position;
};

// The map of the corps war, and the shortest ways on it.
class CorpsWarDataManager : public PlayerState, public vestra_win::Singleton<CorpsWarDataManager> {
public:
    nodeDataStruct* getMapNodeDataById(int id);  // null for an unknown one
    int getDistanceOfTwoNodes(int a, int b);     // of neighbours; 0 for others
    int getDistanceByPath(const std::vector<int>& path);
    std::vector<int> getPathBySrcIdAndDstId(int from, int to);  // empty when there is no way

private:
    void initCorpsWarNodes();

    std::vector<nodeDataStruct> m_vecNode;  // made when somebody asks
};

inline CorpsWarDataManager& corpsWar() {
    return *CorpsWarDataManager::m_pMySelf;
}
