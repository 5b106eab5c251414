/*
 * Ranks ids by the rows of the score table. No position is stored: it follows from the order by
 * value, then by id, at the time of the query. Places and PlaceOf must break ties in the same way,
 * or an id's own position would differ from the one in the list.
 */
#include "standins/metagame/Boards.h"

#include "standins/metagame/Request.h"

namespace Stratolance::Local::Boards {

std::vector<BoardPlace> Top(Request& request, const std::string& board, int count) {
    return Places(request, board, 1, count);
}

std::vector<BoardPlace> Places(Request& request, const std::string& board, int64_t first, int64_t last, int64_t step) {
    std::vector<BoardPlace> places;
    // SQLite takes a negative LIMIT as no limit, so a range that ends before it starts is cut to 0
    // rows.
    auto rows =
        request.database.Run("SELECT id, value FROM score WHERE board = ? ORDER BY value DESC, id LIMIT ? OFFSET ?",
                             board, std::max<int64_t>(last - first + 1, 0), first - 1);
    for (int64_t position = first; rows.Next(); ++position) {
        // With first 1, last 10 and step 3, ten rows are read and positions 1, 4, 7 and 10 are
        // kept.
        if ((position - first) % step == 0) places.push_back({position, rows.Number(1), rows.Text(0)});
    }
    return places;
}

BoardPlace PlaceOf(Request& request, const std::string& board, const std::string& id) {
    BoardPlace place{.id = id};
    auto own = request.database.Run("SELECT value FROM score WHERE board = ? AND id = ?", board, id);
    if (!own.Next()) return place;
    place.score = own.Number(0);
    // Counts the entries in front: higher values, and equal ones with a smaller id. With a at 50,
    // b at 40 and c at 40, two are in front of c, so its position is 3.
    auto better =
        request.database.Run("SELECT COUNT(*) FROM score WHERE board = ?1 AND (value > ?2 OR (value = ?2 AND id < ?3))",
                             board, place.score, id);
    if (better.Next()) place.position = better.Number(0) + 1;
    return place;
}

int64_t Size(Request& request, const std::string& board) {
    auto rows = request.database.Run("SELECT COUNT(*) FROM score WHERE board = ?", board);
    return rows.Next() ? rows.Number(0) : 0;
}

void AddScore(Request& request, const std::string& board, const std::string& id, int64_t points) {
    request.SetScore(board, id, PlaceOf(request, board, id).score + points);
}

}  // namespace Stratolance::Local::Boards
