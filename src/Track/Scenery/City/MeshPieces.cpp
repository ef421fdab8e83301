/*
 * Cuts one large mesh into separate objects by x: each triangle goes into a stretch 80 long, along
 * with copies of the corners it needs. Positions, normals and colours are copied, so the mesh must
 * have all three for each corner, and its submeshes are merged.
 */
#include "Track/Scenery/City/MeshPieces.h"

#include <map>

#include "Engine/Scene/Loading.h"

namespace Tornik::Track
{
void MakePieces(Scenery& s, const std::string& name, const MeshData& mesh, const MaterialPtr& material)
{
    constexpr float Length = 80;
    struct Piece
    {
        MeshData Mesh;
        std::map<std::uint32_t, std::uint32_t> Taken; // corners, by their number in the whole
    };
    std::map<int, Piece> pieces;
    for (const std::vector<std::uint32_t>& triangles : mesh.Submeshes)
        for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
        {
            // The first corner decides, so a triangle may reach over the end of its piece.
            // Rounding down puts -5 into piece -1 and 5 into piece 0; cutting off the fraction
            // would put both into 0.
            Piece& piece = pieces[FloorToInt(mesh.Positions[triangles[i]].X / Length)];
            std::array<std::uint32_t, 3> corners{};
            for (std::size_t corner = 0; corner < 3; ++corner)
            {
                const std::uint32_t from = triangles[i + corner];
                const auto [taken, isNew] =
                    piece.Taken.try_emplace(from, static_cast<std::uint32_t>(piece.Mesh.Positions.size()));
                // A corner met again in the same piece keeps its number; one shared by two pieces
                // is copied into both.
                if (isNew)
                {
                    piece.Mesh.Positions.push_back(mesh.Positions[from]);
                    piece.Mesh.Normals.push_back(mesh.Normals[from]);
                    piece.Mesh.Colors.push_back(mesh.Colors[from]);
                }
                corners[corner] = taken->second;
            }
            piece.Mesh.AddTriangle(corners[0], corners[1], corners[2]);
        }
    for (auto& [place, piece] : pieces)
    {
        s.MakeMeshObject(name, std::move(piece.Mesh), material);
        Loading::Pause();
    }
}
}
