#pragma once

namespace backend {

class DamagedFile;
class Database;

/// Copies everything that can still be read into a new file with the same tables. Of rows whose page is gone it takes
/// what the indexes know.
void Salvage(DamagedFile& damaged, Database& into);
/// Puts right or drops rows that the service could not use. It knows the tables of the newest version.
void MendRows(Database& data);
/// Keeps in the file where its tables begin, as the page that says so may be damaged.
void NoteTables(Database& data);

} // namespace backend
