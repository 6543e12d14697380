#pragma once

namespace backend {

class DamagedFile;
class Database;

/// Copies all readable rows of a damaged database into a new one with the same tables.
void Salvage(DamagedFile& damaged, Database& into);
/// Repairs or deletes rows that the service could not use. Requires the tables of the newest version.
void RepairRows(Database& data);
/// Stores the root page of each table, in case the schema page gets damaged.
void SaveRootPages(Database& data);

} // namespace backend
