/*
 * Builds the JSON text of a big window layout, so that benchmarks have a realistic input without
 * reading a file.
 */
#pragma once

#include <string>

// 50 rows of a panel, a picture, a button and three texts, as windows have them.
inline std::string makeLargeLayout() {
    std::string rows;
    for (int i = 0; i < 50; ++i) {
        std::string n = std::to_string(i);
        // The comma goes before each row but the first, which keeps the array valid. The number
        // enters two names and the height: row 7 is "row_7" at [20, 7] with a text "count_7". The
        // other names repeat from row to row.
        rows += std::string(i > 0 ? "," : "") + R"({"class": "Panel", "name": "row_)" + n +
                R"(", "size": [600, 90], "position": [20, )" + n + R"(], "children": [
                {"class": "ImageView", "name": "icon", "size": [72, 72], "position": [45, 45]},
                {"class": "Button", "name": "take", "size": [150, 52], "position": [500, 45], "touch": true},
                {"class": "Text", "name": "title", "fontSize": 22, "text": "A letter", "position": [200, 60]},
                {"class": "Text", "name": "date", "fontSize": 18, "text": "12:30", "position": [200, 30]},
                {"class": "Text", "name": "count_)" +
                n + R"(", "fontSize": 18, "text": "x 20", "position": [90, 10]}]})";
    }
    return R"({"root": {"class": "Panel", "size": [1136, 640], "children": [)" + rows + "]}}";
}
