/*
 * Turns the tables of places and ways into a graph and finds shortest ways on it. The graph is
 * built by the first call of getMapNodeDataById, through which the other public methods reach it.
 * Place n sits at index n - 1 of m_vecNode, and all lookups rely on that.
 */
#include "state/CorpsWarDataManager.h"

#include "tables/CorpsTables.h"

// Whether a way may lead through it.
static bool isOpen(const nodeDataStruct& node) {
    return node.m_nState == 0 || node.m_nState == 1;
}

void CorpsWarDataManager::initCorpsWarNodes() {
    const auto& places = *TDataManager<CorpsWarMapNodeData>::m_pMySelf;
    const auto& ways = *TDataManager<CorpsWarMapEdgeData>::m_pMySelf;
    for (int id = 1; id <= int(places.GetDataNumber()); id++) {
        // A missing row still gets a node, so that ids and indices stay in step.
        const CorpsWarMapNodeData* place = places.GetDataByID(id);
        nodeDataStruct& node = m_vecNode.emplace_back();
        node.m_nId = id;
        node.m_nFunctionType = place ? place->m_nFunction : 0;
    }
    auto isPlace = [&](int id) { return id >= 1 && id <= int(m_vecNode.size()); };
    for (unsigned i = 0; i < ways.GetDataNumber(); i++) {
        const CorpsWarMapEdgeData* way = ways.GetDataByPos(i);
        // Lengths must be positive: a negative one could keep the search from ending, and a zero
        // one could send the path back and forth between two places.
        if (way->m_vecNodeId.size() < 2 || way->m_nDistance <= 0) continue;
        int a = way->m_vecNodeId[0], b = way->m_vecNodeId[1];
        if (!isPlace(a) || !isPlace(b) || a == b) continue;
        // Each way is entered at both ends, so it can be walked in either direction.
        m_vecNode[a - 1].m_vecEdge.push_back({way->m_nId, a, b, way->m_nDistance});
        m_vecNode[b - 1].m_vecEdge.push_back({way->m_nId, b, a, way->m_nDistance});
    }
}

nodeDataStruct* CorpsWarDataManager::getMapNodeDataById(int id) {
    if (m_vecNode.empty()) initCorpsWarNodes();
    return id >= 1 && id <= int(m_vecNode.size()) ? &m_vecNode[id - 1] : nullptr;
}

int CorpsWarDataManager::getDistanceOfTwoNodes(int a, int b) {
    int distance = 0;
    if (const nodeDataStruct* node = getMapNodeDataById(a))
        for (const nodeDataStruct::edgeData& way : node->m_vecEdge)
            if (way.m_nTo == b) distance += way.m_nDistance;
    return distance;
}

int CorpsWarDataManager::getDistanceByPath(const std::vector<int>& path) {
    int distance = 0;
    for (size_t i = 1; i < path.size(); i++)
        distance += getDistanceOfTwoNodes(path[i], path[i - 1]);
    return distance;
}

std::vector<int> CorpsWarDataManager::getPathBySrcIdAndDstId(int from, int to) {
    if (from == to || !getMapNodeDataById(from) || !getMapNodeDataById(to)) return {};

    // How far every place is from the end. Nobody walks on from a place that is closed.
    const int64_t kFar = std::numeric_limits<int64_t>::max() / 2;
    // Indexed by place id, so slot 0 is unused.
    std::vector<int64_t> distance(m_vecNode.size() + 1, kFar);
    distance[to] = 0;
    // Goes over all places until a round shortens nothing.
    for (bool isChanged = true; isChanged;) {
        isChanged = false;
        for (const nodeDataStruct& node : m_vecNode) {
            // A closed place may receive a distance but doesn't pass it on, so it can be the start
            // but never a stop between. The end is exempt, or a closed end could not be reached.
            if (distance[node.m_nId] == kFar || !(isOpen(node) || node.m_nId == to)) continue;
            for (const nodeDataStruct::edgeData& way : node.m_vecEdge) {
                if (distance[node.m_nId] + way.m_nDistance >= distance[way.m_nTo]) continue;
                distance[way.m_nTo] = distance[node.m_nId] + way.m_nDistance;
                isChanged = true;
            }
        }
    }
    if (distance[from] == kFar) return {};

    // Of several ways that are equally short, the last one.
    std::vector<int> path = {from};
    while (path.back() != to) {
        int next = to;
        for (const nodeDataStruct::edgeData& way : getMapNodeDataById(path.back())->m_vecEdge) {
            bool isPassable = way.m_nTo == to || isOpen(m_vecNode[way.m_nTo - 1]);
            // The next place must account for the exact rest: with 5 left and a way of 2, it has
            // to be 3 from the end. The rest shrinks with each step, so the loop ends.
            if (isPassable && distance[way.m_nTo] + way.m_nDistance == distance[path.back()])
                next = way.m_nTo;
        }
        path.push_back(next);
    }
    return path;
}
