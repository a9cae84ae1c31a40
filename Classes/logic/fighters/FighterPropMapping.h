#pragma once

// Some properties of fighters can be raised by a share: which property holds that share.
struct FighterPropMapping {
    static int GetPropMapping(int property) {  // -1: it can't
        switch (property) {
            case 1:
            case 2:
            case 3:
            case 4:
            case 5:
            case 12:
            case 13:
                return property + 100;
            default:
                return -1;
        }
    }
};
